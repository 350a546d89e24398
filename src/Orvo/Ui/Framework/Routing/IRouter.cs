namespace Orvo.UI;

/// A place in the tree of addresses.
public interface IRouter
{
    /// Follows what is left of the address; settles once the last router has acted on it.
    Promise Route(string uri, string? path);

    string Canonicalize(string uri);

    void OnNavigateTo();

    void OnNavigateFrom();
}
