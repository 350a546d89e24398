using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Declares a page and its URL. The page is built when it is first opened.</summary>
public sealed record PageEntry(string Route, string Title, Func<SceneObject> Build)
{
    /// <summary>The icon in the navigation bar, or "" for pages that aren't tabs.</summary>
    public string Icon { get; init; } = "";

    /// <summary>The icon in the main menu, or "" for pages that aren't listed there.</summary>
    public string MenuIcon { get; init; } = "";

    /// <summary>Another URL that opens the page, or "". Meant for a URL below which other pages lie, such as "practice"
    /// for "practice/chord", and which would otherwise open nothing.</summary>
    public string AliasRoute { get; init; } = "";

    /// <summary>Whether a larger window enlarges the page, because it is read from a distance, with an instrument in
    /// hand.</summary>
    public bool GrowsWithWindow { get; init; }

    /// <summary>The orientation that the page asks for.</summary>
    public OrientationOverride Orientation { get; init; } = OrientationOverride.AllowAutorotateLandscape;

    /// <summary>Whether the page is preloaded, because many pages lead to it.</summary>
    public bool IsPreloaded { get; init; }

    /// <summary>Whether the navigation bar stays visible, though the page isn't a tab.</summary>
    public bool KeepsTabBar { get; init; }

    /// <summary>Whether the page's tab opens it with the parameters that it had last, such as a search.</summary>
    public bool KeepsParameters { get; init; }

    /// <summary>Whether the page is in the navigation bar.</summary>
    public bool IsTab => Icon.Length > 0;

    /// <summary>The distance from the tabs. A deeper page slides in from the right.</summary>
    public int Depth => IsTab ? 0 : 1 + Route.AsSpan().Count('/');

    /// <summary>Whether this URL, which ends with a slash, opens the page. It may hold an id in the middle, as
    /// "karaoke/101/player/" does.</summary>
    public bool MatchesUrl(string url) =>
        url.StartsWith(Route + "/", StringComparison.Ordinal)
        || Route.Split('/') is [var first, var last] && url.StartsWith(first + "/", StringComparison.Ordinal)
        && url.EndsWith($"/{last}/", StringComparison.Ordinal);
}
