namespace Orvo.UI;

/// <summary>Takes all that is left of an address, for the names of videos contain slashes.</summary>
public sealed class RoutableVideoView : DelegateRouter
{
    public override Promise Route(string uri, string? path) => Dispatch(uri, (path ?? uri).TrimStart('/'));
}
