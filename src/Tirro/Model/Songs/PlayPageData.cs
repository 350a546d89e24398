namespace Tirro.Model;

/// What the learner searches for on the page of songs. Flags keep the text that the page's address has for them.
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
    SearchPanelMode SearchPanelMode);
