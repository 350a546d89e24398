namespace Orvo.UI;

/// <summary>Routes by the whole rest of an address, since the names of videos contain slashes.</summary>
public sealed class RoutableVideoView : DelegateRouter
{
    public override Promise Route(string uri, string? path) => Dispatch(uri, (path ?? uri).TrimStart('/'));
}
