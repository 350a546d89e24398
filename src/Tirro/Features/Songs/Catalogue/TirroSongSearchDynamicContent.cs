/*
 * Turns the outcome of a song search into the items of a page. RenderSongCards receives the found
 * ids, fetches their cards, sorts them, picks a title and writes the items in display order:
 * filters, header, cards, then notes for an empty result. HasDynamicContent decides from the URL
 * whether there is a search at all, and the override of IsDynamicPage relies on it. Favourites and
 * visited songs come from the learner's own data.
 */
using Modules.Content.Music;
using Tirro.Model;

namespace Tirro.Songs;

/// <summary>Creates the JSON document with the results of a song search: the filters, a heading, and the cards of the
/// songs.</summary>
public sealed class TirroSongSearchDynamicContent : SongSearchDynamicContent
{
    private const string SimilarSongsTitle = "Closest matches";

    /// <summary>Returns whether a URL contains a search. The name of a JSON file alone doesn't, but it may have search
    /// parameters.</summary>
    public static bool HasDynamicContent(string baseUrl, ILookup<string?, string?>? queryParameters) =>
        !baseUrl.EndsWith(".json", StringComparison.Ordinal) ||
        (queryParameters is not null &&
            (queryParameters.Contains("q") || queryParameters.Contains("chord") || queryParameters.Contains("tag") ||
                queryParameters["m"].Any(static mode => mode != "hidden")));

    protected override bool IsDynamicPage(string baseUrl, ILookup<string?, string?>? queryParameters) =>
        HasDynamicContent(baseUrl, queryParameters);

    protected override bool HasSongBeenOpened(string songKey) =>
        Learner.ContentVisits.GetSongVisitState(songKey) >= ContentState.Visited;

    private protected override JsonNode RenderSongCards(
        IMusicContentService content, SearchParameters parameters, IReadOnlyList<string> songIds, SongSearch search)
    {
        // The sorted cards are put in an array because their number is needed for the title and
        // the header before they are added.
        JsonNode[] cards = [.. Sort(content.GetSharedSongCards(songIds, true), content, parameters)];
        // A guess that found nothing gets the ordinary title, since there are no matches to call
        // close.
        var title = search.IsGuess && cards.Length > 0 ? SimilarSongsTitle : TitleOf(parameters);
        var items = JsonNode.Array();
        AddBrowserFilters(parameters, items);
        items.Add(CreateHeader(title, cards.Length).ToJson());
        foreach (var card in cards)
            items.Add(card);
        if (cards.Length == 0)
            items.Add(new EmptySearchItem(search.ExplainEmptyResult()) { Id = "empty_search" }.ToJson());

        if (search.IsEmptiedByFilters)
            items.Add(new ClearFiltersItem { Id = "clear_filters" }.ToJson());
        return JsonNode.Object(("content", items));
    }

    /// <summary>
    /// The item is added even if no chord or tag is chosen, in which case its content is empty.
    /// </summary>
    private static void AddBrowserFilters(SearchParameters parameters, JsonNode contentArray) =>
        contentArray.Add(new BrowserFilterItem
        {
            Id = "browser_filters",
            Content =
            [
                .. parameters.Chords.Select(static chord => new SongFilter(chord, "chord")),
                .. parameters.RequireTags.Select(static tag => new SongFilter(tag, "genre")),
            ],
        }.ToJson());

    private static SongBrowserHeadingItem CreateHeader(string title, int songs) =>
        new(title, songs == 1 ? "1 song" : $"{songs:N0} songs") { Id = "browser_header" };

    private static string TitleOf(SearchParameters parameters)
    {
        // The heading wins here just for a shown list or hidden songs; otherwise a single tag is
        // the next choice.
        if (parameters is { Heading: { } heading } && (parameters.ShownList is not null || parameters.ShowsHiddenSongs))
            return heading;
        if (parameters.RequireTags is [var tag])
            return tag;
        // A page is a plain list only if phrase, chords, tags and base URL are all empty. Two
        // tags, for example, make this false and give "Search Results".
        var isList = string.IsNullOrEmpty(parameters.Phrase) && parameters.Chords.Count == 0 &&
            parameters.RequireTags.Count == 0 && parameters.BaseUrl.Length == 0;
        return isList ? parameters.Heading ?? "All Songs" : "Search Results";
    }

    /// <summary>Sorts the cards. Equal ones keep the order of the search.</summary>
    private IEnumerable<JsonNode> Sort(
        IEnumerable<JsonNode> cards, IMusicContentService content, SearchParameters parameters)
    {
        // SortReverse affects just the text modes. True sorts after false, so descending order
        // puts favourites first, and an unlisted mode keeps the order of the search.
        return parameters.SortingMode switch
        {
            SortingMode.RecentlyAdded =>
                cards.OrderByDescending(card => content.SongForId(card["id"].AsText).CreatedDate),
            SortingMode.Favorite =>
                cards.OrderByDescending(card => Learner.MySongs.Favourites.ContainsKey(card["id"].AsText)),
            SortingMode.Genre => ByText("genre"),
            SortingMode.Artist => ByText("subtitle"),
            SortingMode.Song => ByText("lexical"),
            _ => cards,
        };

        // Any value but exactly "True", null included, sorts ascending.
        IEnumerable<JsonNode> ByText(string key) => parameters.SortReverse == "True"
            ? cards.OrderByDescending(card => card[key].AsText, StringComparer.CurrentCulture)
            : cards.OrderBy(card => card[key].AsText, StringComparer.CurrentCulture);
    }
}
