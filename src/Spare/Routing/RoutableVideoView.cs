namespace Orvo.UI;

/// <summary>Passes on all that other routers have left of a URL, since the names of videos contain slashes.</summary>
public sealed class RoutableVideoView : DelegateRouter
{
    public override Promise Route(string uri, string? path) => Dispatch(uri, (path ?? uri).TrimStart('/'));
}
