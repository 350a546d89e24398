namespace Tirro.Shell;

/// <summary>A page with an address. Each feature lists its own; the page is built when it is first opened.</summary>
public sealed record PageEntry(string Route, string Title, Func<SceneObject> Build)
{
    /// <summary>Stands in the bar of first pages, with this icon.</summary>
    public string Icon { get; init; } = "";

    /// <summary>Stands in the main menu, with this icon.</summary>
    public string MenuIcon { get; init; } = "";

    /// <summary>Opens the page, too. Otherwise it would only lie on the way to others.</summary>
    public string OtherRoute { get; init; } = "";

    /// <summary>It is read with an instrument in hand, from farther away: a larger window shows it larger.</summary>
    public bool GrowsWithWindow { get; init; }

    /// <summary>Pages take the shape that the window has, unless they say otherwise.</summary>
    public OrientationOverride Orientation { get; init; } = OrientationOverride.AllowAutorotateLandscape;

    /// <summary>One tap leads to it from many places, so it is built before it is wanted, as first pages are.</summary>
    public bool IsPreloaded { get; init; }

    /// <summary>The bar of first pages stays, though it isn't one of them.</summary>
    public bool KeepsTabBar { get; init; }

    public bool IsTab => Icon.Length > 0;

    /// <summary>How far from the first pages it lies: one comes to a deeper page from the right.</summary>
    public int Depth => IsTab ? 0 : 1 + Route.AsSpan().Count('/');

    /// <summary>Whether the page answers this address, which ends with a slash. "karaoke/101/player/" has a song's id
    /// within.</summary>
    public bool IsAt(string address) =>
        address.StartsWith(Route + "/", StringComparison.Ordinal)
        || Route.Split('/') is [var first, var last] && address.StartsWith(first + "/", StringComparison.Ordinal)
        && address.EndsWith($"/{last}/", StringComparison.Ordinal);
}
