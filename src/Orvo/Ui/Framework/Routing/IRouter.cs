namespace Orvo.UI;

/// <summary>A node in the tree of addresses.</summary>
public interface IRouter
{
    /// <summary>Routes the rest of the address. Resolves after the last router has handled it.</summary>
    Promise Route(string uri, string? path);

    /// <summary>Returns the address as the history stores it: with routers in lower case, and a slash at the end if
    /// it leads to one.</summary>
    string Canonicalize(string uri);

    void OnNavigateTo();

    void OnNavigateFrom();
}
