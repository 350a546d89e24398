namespace Orvo.UI;

/// <summary>An event with the name that addresses call it by.</summary>
public sealed record EngineEventRoute(string Id)
{
    public SceneEvent OnRoute { get; } = new();
}

/// <summary>Raises the event that the last part of an address names.</summary>
public sealed class EngineEventRouter : RouterComponent
{
    public IReadOnlyList<EngineEventRoute> EventRoutes { get; init; } = [];

    /// <summary>Hears every other name. Without it they are errors.</summary>
    public SceneEvent<string>? WildcardRoute { get; init; }

    public override Promise Dispatch(string uri, string file) => Promise.Resolved().Then(() =>
    {
        var found = EventRoutes.FirstOrDefault(
            route => string.Equals(route.Id, file, StringComparison.InvariantCultureIgnoreCase));
        if (found is not null)
            found.OnRoute.Raise();
        else if (WildcardRoute is not null)
            WildcardRoute.Raise(file);
        else
            throw new FileNotFoundException(uri);
    });
}
