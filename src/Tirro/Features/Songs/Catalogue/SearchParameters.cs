using System.Web;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Browser;

/// <summary>The parameters of a search. Flags are texts, as in the address: "true" from links, "True" from
/// switches.</summary>
public readonly record struct SearchParameters(
    IReadOnlyList<string> Chords,
    IReadOnlyList<string> RequireTags,
    IReadOnlySet<string>? Songs,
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
    /// <summary>Whether there are filters besides the search text.</summary>
    internal bool HasFilters => Chords.Count > 0 || RequireTags.Count > 0 || VocalsMode != VocalsMode.All;

    /// <summary>Returns whether to prefer extended chords, as text: the value from the address, or else the learner's
    /// setting.</summary>
    internal static string? ResolvePreferExtended(string? fromAddress) =>
        string.IsNullOrEmpty(fromAddress) && UserProps.TryGetUserProperty(
            UserProps.PrefersExtendedChords, out var setting)
            ? setting
            : fromAddress;

    /// <summary>Reads the parameters from an address. The name of a page file isn't a category.</summary>
    internal static SearchParameters From(Url url)
    {
        return new(
            All("chord"), [.. All("tag").Where(static tag => tag.Length > 0)],
            First("songs")?.Split(' ').ToHashSet(), First("q"),
            url.Path.EndsWith(".json", StringComparison.Ordinal) ? "" : HttpUtility.UrlDecode(url.Path),
            First("showHidden"), First("isChordExclusive"), First("preferExtended"),
            PlayPageData.ParseMode<SortingMode>(First("sort")), First("sortReverse"),
            PlayPageData.ParseMode<VocalsMode>(First("vocalsfilter")), First("heading"));

        string? First(string name) => url.GetQueryFirstParameter(name);
        string[] All(string name) => [.. url.Query?[name].OfType<string>() ?? []];
    }
}
