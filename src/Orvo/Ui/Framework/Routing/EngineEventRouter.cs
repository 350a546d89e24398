namespace Orvo.UI;

/// An event with the name that addresses call it by.
public sealed record EngineEventRoute(string Id)
{
    public SceneEvent OnRoute { get; } = new();
}

/// Raises the event that the last part of an address names.
public sealed class EngineEventRouter : RouterComponent
{
    public IReadOnlyList<EngineEventRoute> EventRoutes { get; init; } = [];

    /// Hears every other name. Without it they are errors.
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
