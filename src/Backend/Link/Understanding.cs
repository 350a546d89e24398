using System.Globalization;

namespace Backend;

/// <summary>Which calls a program and a server both know. A server tells it as a device connects, before anything is
/// asked: what it doesn't know it would refuse, and nobody would ask for it again.</summary>
internal static class Understanding
{
    public const string Header = "Cloud-Calls";

    /// <summary>One more whenever devices ask for something that no server has known before.</summary>
    private const int Newest = 1;

    /// <summary>What devices have to ask for at least, to be answered by a server of today.</summary>
    private const int Oldest = 1;

    /// <summary>What a server knows, and how long a call may be.</summary>
    public static string Told => string.Create(CultureInfo.InvariantCulture, $"{Oldest} {Newest} {Frame.MaxCallLength}");

    /// <summary>Why a device has nothing to ask a server that tells this; none if all is well.</summary>
    public static string? Trouble(string? told)
    {
        // The first servers told nothing.
        int[] known =
            [.. (told ?? "").Split(' ').Select(static n => int.TryParse(n, out var number) ? number : 0), 0, 0];
        return known[0] > Newest ? "This Tirro is older than its server. Please install the newest one."
            : known[1] < Newest || known[2] < Frame.MaxCallLength
                ? "The server is older than this Tirro. Whoever runs it has to update it."
            : null;
    }
}
