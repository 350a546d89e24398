namespace Orvo.UI;

/// <summary>A node in the tree of addresses.</summary>
public interface IRouter
{
    /// <summary>Routes the rest of the address. Resolves after the last router has handled it.</summary>
    Promise Route(string uri, string? path);

    string Canonicalize(string uri);

    void OnNavigateTo();

    void OnNavigateFrom();
}
