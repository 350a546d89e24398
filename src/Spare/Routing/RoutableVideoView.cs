namespace Orvo.UI;

/// <summary>Handles the whole rest of an address, because video names contain slashes.</summary>
public sealed class RoutableVideoView : DelegateRouter
{
    public override Promise Route(string uri, string? path) => Dispatch(uri, (path ?? uri).TrimStart('/'));
}
