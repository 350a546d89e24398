using System.Web;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>The parameters of a song search, as the songs page keeps them in its URL. Flags stay texts: links write
/// "true", and the page's own switches write "True".</summary>
/// <param name="Chords">The chords that a song must have, or may have if <paramref name="IsChordsExclusive"/> is
/// "true".</param>
/// <param name="RequireTags">The tags that a song must have. Of several genres one is enough.</param>
/// <param name="Songs">The ids of the songs in a list such as "New songs"; null for all songs.</param>
/// <param name="Phrase">The text that the learner has typed.</param>
/// <param name="BaseUrl">The path of the URL, which names a category; empty if there is none.</param>
/// <param name="ShowHidden">Whether to list the hidden songs instead of all others.</param>
/// <param name="IsChordsExclusive">Whether to find songs that need no other chords.</param>
/// <param name="PreferExtendedChords">Whether songs with chords like "C7" come first.</param>
/// <param name="SortingMode">The order of the songs.</param>
/// <param name="SortReverse">Whether that order is reversed.</param>
/// <param name="VocalsMode">Whether to find only songs with vocals, or only songs without.</param>
/// <param name="Heading">The title of the list.</param>
public readonly record struct SearchParameters(
    IReadOnlyList<string> Chords,
    IReadOnlyList<string> RequireTags,
    IReadOnlyList<string>? Songs,
    string? Phrase,
    string BaseUrl,
    string? ShowHidden,
    string? IsChordsExclusive,
    string? PreferExtendedChords,
    SortingMode SortingMode,
    string? SortReverse,
    VocalsMode VocalsMode,
    string? Heading)
{
    /// <summary>The songs of the list that is shown, or null. A text is looked for among all songs, since a learner who
    /// types it wants to know whether the song exists.</summary>
    internal IReadOnlyList<string>? ShownList =>
        Songs is { Count: > 0 } && string.IsNullOrWhiteSpace(Phrase) ? Songs : null;

    internal bool ShowsHiddenSongs => ShowHidden == "true";

    /// <summary>Returns whether to prefer extended chords, as text. Without a value in the URL, the learner's setting
    /// counts.</summary>
    internal static string? ResolvePreferExtended(string? fromUrl) =>
        string.IsNullOrEmpty(fromUrl) && UserProps.TryGetUserProperty(
            UserProps.PrefersExtendedChords, out var setting)
            ? setting
            : fromUrl;

    /// <summary>Reads the parameters from a URL. Its path is a category, unless it is the name of a JSON
    /// file.</summary>
    internal static SearchParameters From(Url url)
    {
        return new(
            All("chord"), [.. All("tag").Where(static tag => tag.Length > 0)],
            First("songs")?.Split(' '), First("q"),
            url.Path.EndsWith(".json", StringComparison.Ordinal) ? "" : HttpUtility.UrlDecode(url.Path),
            First("showHidden"), First("isChordExclusive"), First("preferExtended"),
            PlayPageData.ParseMode<SortingMode>(First("sort")), First("sortReverse"),
            PlayPageData.ParseMode<VocalsMode>(First("vocalsfilter")), First("heading"));

        string? First(string name) => url.GetQueryFirstParameter(name);
        string[] All(string name) => [.. url.Query?[name].OfType<string>() ?? []];
    }
}
