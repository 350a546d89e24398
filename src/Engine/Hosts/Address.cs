namespace Engine;

/// <summary>Addresses that come from content, links, messages and workflows.</summary>
public static class Address
{
    /// <summary>Anything but these could start programs or open files.</summary>
    public static bool IsAllowed(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https" or "mailto");

    /// <summary>Nobody can have a page of such a name: it stands where one's own will be.</summary>
    public static bool IsPlaceholder(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https"
        && uri.Host.EndsWith(".example", StringComparison.OrdinalIgnoreCase);
}
