namespace Orvo.UI;

/// <summary>Hands all that is left of an address to its listeners, slashes and query included. To pass here is no
/// navigation: the place where one is stays the same.</summary>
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
