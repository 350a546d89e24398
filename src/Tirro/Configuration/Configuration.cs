using Modules.Audio.Tuner;
using Modules.CloudWorkflows;
using Orvo.Music.Instrument;

namespace Modules.Init;

/// <summary>The configuration of the app. Its sections are registered as services.</summary>
public sealed class Configuration
{
    public DeveloperOptions DeveloperOptions { get; init; } = new();
    public required AppIdentityConfiguration AppIdentity { get; init; }
    public required ContentConfiguration Content { get; init; }
    public required DeeplinkConfiguration Deeplink { get; init; }
    public GoogleSignInConfiguration GoogleSignIn { get; init; }
    public required SupportConfiguration Support { get; init; }
    public IReadOnlyList<ServicePluginObject> ServicePlugins { get; init; } = [];

    /// <summary>The actions that workflows can take in the app, shared by everything that runs workflows.</summary>
    public WorkflowEffectsDelegate WorkflowEffects => field ??= new(Content.TemplatesAssets);

    /// <summary>Registers the services. Only the first configuration of a process is used.</summary>
    public void Initialize()
    {
        if (Stage.GetState<State>().Configuration is not null)
            return;
        Stage.GetState<State>().Configuration = this;
        ServiceManager.AddRecipe(
            new Func<IAppIdentityConfiguration>(() => AppIdentity with { WorkflowDelegate = WorkflowEffects }));
        ServiceManager.AddRecipe(new Func<IContentConfiguration>(() => Content));
        ServiceManager.AddRecipe(new Func<IAssetConfiguration>(() => Content));
        ServiceManager.AddRecipe(new Func<IGoogleSignInConfiguration>(() => GoogleSignIn));
        ServiceManager.AddRecipe(new Func<ISupportConfiguration>(() => Support));
        ServiceManager.AddRecipe(() => Deeplink);
        DeveloperOptions.Initialize();
        new ServicePluginHost(ServicePlugins).Initialize();
    }

    public TunerInstrumentDefinition TunerDefinition(TuningType tuningType) => Content.TunerDefinition(tuningType);

    private sealed class State
    {
        public Configuration? Configuration { get; set; }
    }
}
