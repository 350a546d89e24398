namespace Tirro.Model;

/// <summary>Which songs are shown: all, those with vocals, or those without.</summary>
public enum VocalsMode
{
    All,
    VocalsOnly,
    NoVocalsOnly,
}

/// <summary>Whether the search bar is visible.</summary>
public enum SearchPanelMode
{
    Hidden,
    Minimized,
}

/// <summary>The search and the filters of the page with songs, as they are in its URL. Flags are texts, null if they
/// aren't set.</summary>
[GenerateCursors]
public sealed record PlayPageData(
    string BaseUrl,
    string? SearchTerm,
    string? ShowHidden,
    string? IsChordExclusive,
    string? PreferExtendedChords,
    IEnumerable<string>? ChordFilter,
    IEnumerable<string>? Tags,
    IReadOnlyCollection<string>? SongSubset,
    SortingMode SortingMode,
    string? SortReverse,
    VocalsMode VocalsMode,
    SearchPanelMode SearchPanelMode)
{
    /// <summary>Whether the page shows results of a search, even if the link to it didn't ask for the search
    /// bar.</summary>
    public bool IsSearch =>
        SearchPanelMode == SearchPanelMode.Minimized || ChordFilter?.Any() == true || Tags?.Any() == true;

    public static string ToUrl(PlayPageData page)
    {
        IEnumerable<(string Name, string? Value)> pairs =
        [
            .. (page.ChordFilter ?? []).Select(static chord => ("chord", chord)),
            ("q", page.SearchTerm), ("showHidden", page.ShowHidden), ("isChordExclusive", page.IsChordExclusive),
            ("preferExtended", page.PreferExtendedChords), ("sort", ToLowerName(page.SortingMode)),
            ("sortReverse", page.SortReverse), ("vocalsfilter", ToLowerName(page.VocalsMode)),
            ("m", ToLowerName(page.SearchPanelMode)),
            .. (page.Tags ?? []).Select(static tag => ("tag", tag)),
            ("songs", page.SongSubset is { Count: > 0 } songs ? string.Join(' ', songs) : null),
        ];
        return RouterSingleton.ReplaceUrlParameters(
            page.BaseUrl,
            pairs.Where(static pair => pair.Value is not null).Select(static pair => (pair.Name, $"{pair.Value}")));
    }

    public static PlayPageData FromUrl(string? url)
    {
        var parsed = Url.Parse(url);
        var isSearch = parsed.QueryContains("q") || parsed.Path.Length > 0;
        return new(
            parsed.Path, First("q"), First("showHidden"), First("isChordExclusive"), First("preferExtended"),
            All("chord"), All("tag"), All("songs")?.ToHashSet(),
            ParseMode<SortingMode>(First("sort")), First("sortReverse"), ParseMode<VocalsMode>(First("vocalsfilter")),
            isSearch ? SearchPanelMode.Minimized : ParseMode<SearchPanelMode>(First("m")));

        string? First(string name) => parsed.GetQueryFirstParameter(name);
        string[]? All(string name) => parsed.Query?[name].OfType<string>().ToArray();
    }

    /// <summary>Parses the name of a value in any case, or its number. Other texts give the first value.</summary>
    internal static T ParseMode<T>(string? name) where T : struct, Enum =>
        Enum.TryParse<T>(name, true, out var mode) && Enum.IsDefined(mode) ? mode : default;

    private static string ToLowerName(Enum mode) => mode.ToString().ToLowerInvariant();
}
