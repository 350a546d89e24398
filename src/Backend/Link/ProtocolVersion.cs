using System.Globalization;

namespace Backend;

/// <summary>The version check between a device and a server. A server sends its versions when a device connects, so
/// that no call is lost because the server doesn't know it.</summary>
internal static class ProtocolVersion
{
    public const string Header = "Cloud-Calls";

    /// <summary>The version of this program. Increment it when devices make calls that older servers don't
    /// know.</summary>
    private const int Newest = 1;

    /// <summary>The lowest version of a device that this server supports.</summary>
    private const int Oldest = 1;

    /// <summary>The header's value: the lowest and the highest supported version, and the longest allowed
    /// call.</summary>
    public static string Text => string.Create(CultureInfo.InvariantCulture, $"{Oldest} {Newest} {Frame.MaxCallLength}");

    /// <summary>Compares a server's header with this program. Returns a message for the user if one of them is too old;
    /// otherwise null.</summary>
    public static string? FindMismatch(string? told)
    {
        // The first servers sent no header.
        int[] known =
            [.. (told ?? "").Split(' ').Select(static n => int.TryParse(n, out var number) ? number : 0), 0, 0];
        return known[0] > Newest ? "This Tirro is older than its server. Please install the newest one."
            : known[1] < Newest || known[2] < Frame.MaxCallLength
                ? "The server is older than this Tirro. Whoever runs it has to update it."
            : null;
    }
}
