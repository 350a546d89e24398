namespace Orvo.UI;

/// <summary>An event, and its name in URLs.</summary>
public sealed record EngineEventRoute(string Id)
{
    public SceneEvent OnRoute { get; } = new();
}

/// <summary>Raises the event whose name is the last part of a URL.</summary>
public sealed class EngineEventRouter : RouterComponent
{
    public IReadOnlyList<EngineEventRoute> EventRoutes { get; init; } = [];

    /// <summary>Raised with all other names. If null, they are errors.</summary>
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
