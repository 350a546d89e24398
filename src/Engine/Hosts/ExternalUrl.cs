namespace Engine;

/// <summary>Checks URLs that come from content, links, messages and workflows, before they are opened outside the
/// application.</summary>
public static class ExternalUrl
{
    /// <summary>Whether the URL has the scheme http, https or mailto. Others could start programs or open
    /// files.</summary>
    public static bool IsAllowed(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https" or "mailto");

    /// <summary>Whether the URL stands for a page that doesn't exist yet: its domain ends in ".example", which nobody
    /// can own.</summary>
    public static bool IsPlaceholder(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https")
        && uri.Host.EndsWith(".example", StringComparison.OrdinalIgnoreCase);
}
