using Modules.Init;

namespace Tamsil.MVP;

/// <summary>The core of a prototype game with its own identity and services. If several scenes have one, the first is
/// used.</summary>
public sealed class GameCore : PrototypeCore
{
    public StagingConfiguration Staging { get; init; }

    public AppIdentityConfiguration Identity { get; init; } = new("", "", "", "", "");

    public DeeplinkConfiguration Deeplinks { get; init; } = new([], [], "");

    public IReadOnlyList<GameService> OptionalServices { get; init; } = [];

    protected override void WakeStep()
    {
        if (Stage.GetState<State>().HasCore)
            return;
        Stage.GetState<State>().HasCore = true;
        AddServices(Staging);
        ServiceManager.AddRecipe(new Func<IAppIdentityConfiguration>(() => Identity));
        ServiceManager.OverrideRecipe(() => Deeplinks);
        foreach (var service in OptionalServices)
            service.Initialize(SchemaVersion).LogErrors();
        StartServices();
    }

    private sealed class State
    {
        public bool HasCore { get; set; }
    }
}

/// <summary>A service of a game. It can request other services while it is initialised, and gets them when all are
/// registered.</summary>
public abstract class GameService
{
    public abstract Task Initialize(string schemaVersion);
}
