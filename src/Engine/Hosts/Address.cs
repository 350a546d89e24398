namespace Engine;

/// <summary>Addresses that come from content, links, messages and workflows.</summary>
public static class Address
{
    /// <summary>Whether an address may be opened outside the application. Any other scheme could start programs or open
    /// files.</summary>
    public static bool IsAllowed(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https" or "mailto");

    /// <summary>Whether an address stands for a page that doesn't exist yet. Nobody can own a domain that ends in
    /// ".example".</summary>
    public static bool IsPlaceholder(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https")
        && uri.Host.EndsWith(".example", StringComparison.OrdinalIgnoreCase);
}
