using Modules.Init;

namespace Tamsil.MVP;

/// <summary>A prototype game with an identity and services of its own. The first one counts, however many scenes have
/// one.</summary>
public sealed class GameCore : PrototypeCore
{
    public StagingConfiguration Staging { get; init; }

    public AppIdentityConfiguration Identity { get; init; } = new("", "", "", "", "");

    public DeeplinkConfiguration Deeplinks { get; init; } = new([], [], "");

    public IReadOnlyList<GameService> OptionalServices { get; init; } = [];

    protected override void WakeStep()
    {
        if (Stage.GetState<State>().IsThere)
            return;
        Stage.GetState<State>().IsThere = true;
        AddServices(Staging);
        ServiceManager.AddRecipe(new Func<IAppIdentityConfiguration>(() => Identity));
        ServiceManager.OverrideRecipe(() => Deeplinks);
        foreach (var service in OptionalServices)
            service.Initialize(SchemaVersion).LogErrors();
        Begin();
    }

    private sealed class State
    {
        public bool IsThere { get; set; }
    }
}

/// <summary>Something that a game starts with. It may ask for services at once, and gets them when all are
/// known.</summary>
public abstract class GameService
{
    public abstract Task Initialize(string schemaVersion);
}
