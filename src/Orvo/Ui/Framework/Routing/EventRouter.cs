namespace Orvo.UI;

/// <summary>Calls its listeners with the rest of a URL, including slashes and query. The current page stays open, since
/// this isn't a navigation.</summary>
public sealed class EventRouter : RouterComponent
{
    public SceneEvent OnRoute { get; } = new();

    public SceneEvent<string> OnRouteString { get; } = new();

    public override Promise Route(string uri, string? path) => Dispatch(uri, path ?? uri);

    public override Promise Dispatch(string uri, string file) => Promise.Resolved().Then(() =>
    {
        OnRoute.Raise();
        OnRouteString.Raise(file);
    });
}
