namespace Orvo.UI;

/// <summary>A node in the tree of the app's URLs, which stands for one segment such as "play".</summary>
public interface IRouter
{
    /// <summary>Handles a URL, or passes it on to the next router. Resolves after the last router has handled
    /// it.</summary>
    /// <param name="uri">The whole URL.</param>
    /// <param name="path">The part that is still to be handled, or null for all of it.</param>
    Promise Route(string uri, string? path);

    /// <summary>Returns a URL as the history stores it: the segments of routers in lower case, and with a slash at the
    /// end if the last one is a router's.</summary>
    string Canonicalize(string uri);

    void OnNavigateTo();

    void OnNavigateFrom();
}
