namespace Tirro.Shell;

/// A page with an address. Each feature lists its own; the page is built when it is first opened.
public sealed record PageEntry(string Route, string Title, Func<SceneObject> Build)
{
    /// Stands in the bar of first pages, with this icon.
    public string Icon { get; init; } = "";

    /// Stands in the main menu, with this icon.
    public string MenuIcon { get; init; } = "";

    /// Opens the page, too. Otherwise it would only lie on the way to others.
    public string OtherRoute { get; init; } = "";

    /// Pages take the shape that the window has, unless they say otherwise.
    public OrientationOverride Orientation { get; init; } = OrientationOverride.AllowAutorotateLandscape;

    /// One tap leads to it from many places, so it is built before it is wanted, as first pages are.
    public bool IsNear { get; init; }

    public bool IsTab => Icon.Length > 0;

    /// How far from the first pages it lies: one comes to a deeper page from the right.
    public int Depth => IsTab ? 0 : 1 + Route.AsSpan().Count('/');

    /// Whether the page answers this address, which ends with a slash. "karaoke/101/player/" has a song's id within.
    public bool IsAt(string address) =>
        address.StartsWith(Route + "/", StringComparison.Ordinal)
        || Route.Split('/') is [var first, var last] && address.StartsWith(first + "/", StringComparison.Ordinal)
        && address.EndsWith($"/{last}/", StringComparison.Ordinal);
}
