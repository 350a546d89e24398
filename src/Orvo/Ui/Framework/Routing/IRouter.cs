namespace Orvo.UI;

/// <summary>A place in the tree of addresses.</summary>
public interface IRouter
{
    /// <summary>Follows what is left of the address; settles once the last router has acted on it.</summary>
    Promise Route(string uri, string? path);

    string Canonicalize(string uri);

    void OnNavigateTo();

    void OnNavigateFrom();
}
