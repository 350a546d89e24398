namespace Engine;

/// Addresses that come from content, links, messages and workflows.
public static class Address
{
    /// Anything but these could start programs or open files.
    public static bool MayLeave(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is ("http" or "https" or "mailto");
}
