using System.Globalization;

namespace Backend;

/// <summary>The version check between a device and a server. A server sends its versions when a device connects, so
/// that no call is lost because the server doesn't know it.</summary>
internal static class ProtocolVersion
{
    public const string Header = "Cloud-Calls";

    /// <summary>The version of this program. Increment it when devices make calls that older servers don't
    /// know.</summary>
    private const int CurrentVersion = 2;

    /// <summary>The lowest version of a device that this server supports.</summary>
    private const int OldestSupportedVersion = 1;

    /// <summary>The header's value: the lowest and the highest supported version, and the longest allowed
    /// call.</summary>
    public static string HeaderValue => string.Create(
        CultureInfo.InvariantCulture,
        $"{OldestSupportedVersion} {CurrentVersion} {CloudProtocol.MaxCallLength}");

    /// <summary>Compares a server's header with this program. Returns a message for the user if one of them is too old;
    /// otherwise null.</summary>
    public static string? FindMismatch(string? header)
    {
        // The first servers sent no header.
        int[] versions =
            [.. (header ?? "").Split(' ').Select(static n => int.TryParse(n, out var number) ? number : 0), 0, 0];
        return versions[0] > CurrentVersion ? "This Tirro is older than its server. Please install the newest one."
            : versions[1] < CurrentVersion || versions[2] < CloudProtocol.MaxCallLength
                ? "The server is older than this Tirro. Whoever runs it has to update it."
            : null;
    }
}
