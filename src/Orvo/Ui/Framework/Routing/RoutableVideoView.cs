namespace Orvo.UI;

/// Takes all that is left of an address, for the names of videos contain slashes.
public sealed class RoutableVideoView : DelegateRouter
{
    public override Promise Route(string uri, string? path)
    {
        var rest = path ?? uri;
        return Dispatch(uri, rest.StartsWith('/') ? rest[1..] : rest);
    }
}
