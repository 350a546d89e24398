using Orvo.Remoting.Storage;
using Orvo.UI;
using Tirro.Model;

namespace Tirro.Browser;

using Orvo.Core;

/// The page of songs as the learner sees it: a line to search, chords, filters, and the songs found.
public sealed class PlayPageViewContent : PlayPageLink.Content, IFavouriteContext
{
    internal const string Start = "play/";
    private const float TimeToTop = 0.3f;

    /// Typographic signs that a keyboard puts in place of a plain apostrophe.
    private const string Apostrophes = "\u2019\u2018\u2032\u2035\u00B4`";

    private readonly Dictionary<string, string> _displayTagBySearchTag = [];

    public required TextField SearchInputField { get; init; }

    public required SceneObject ClearButton { get; init; }

    public required ContentBrowserMixin Browser { get; init; }

    public IAssetProvider Assets => SceneData.Assets;

    public bool Animated { get; set; }

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites();

    public PlayPageData PlayPage => Value.PlayPage;

    /// By tag, as the learner reads them.
    public IReadOnlyDictionary<string, string> Genres => _displayTagBySearchTag;

    public bool PrefersExtendedChords =>
        SearchParameters.WishForExtendedChords(PlayPage.PreferExtendedChords) == bool.TrueString;

    /// After whatever has changed on the page.
    public SceneEvent<PlayPageViewModel> Changed { get; } = new();

    public int SongCount => Value.Content?["content"].Items.Count(static item => item["type"].AsText == "song") ?? 0;

    public string GetDisplayTag(string searchTag) => _displayTagBySearchTag.GetValueOrDefault(searchTag, searchTag);

    /// Shows what is found with other settings.
    public void Search(Func<PlayPageData, PlayPageData> change) => Swap(view => Searching(view, change));

    /// The learner knows these chords, and looks for songs that need no others.
    public void SetChords(IReadOnlyCollection<string> chords) => Search(page => page with
    {
        ChordFilter = chords, IsChordExclusive = chords.Count > 0 ? "true" : null,
    });

    public void ToggleGenre(string tag, bool isOn)
    {
        Search(page => page with
        {
            Tags = [.. (page.Tags ?? []).Where(other => other != tag).Concat(isOn ? [tag] : [])],
        });
        if (isOn)
            PlayPageAnalytics.OnSetGenreFilters(tag);
    }

    /// Whoever looks for songs with a voice, or without one, wants to play them that way.
    public void SetVocals(VocalsMode mode)
    {
        Search(page => page with { VocalsMode = mode });
        if (mode != VocalsMode.All)
            CoreModelLocator.CoreModel.CursorTirrookeData().Swap(data => data with
            {
                StreamVersioPreference =
                    mode == VocalsMode.VocalsOnly ? SongStreamVersion.BandFull : SongStreamVersion.BandNoVocals,
            });
        PlayPageAnalytics.OnSetVocalMode(mode.ToString());
    }

    /// Songs that have them come first. Without a word here it is as the learner wants it in general.
    public void SetExtendedChords(bool isOn) => Search(page => page with { PreferExtendedChords = $"{isOn}" });

    public void SetSorting(SortingMode mode, bool isReversed)
    {
        Search(page => page with { SortingMode = mode, SortReverse = isReversed ? "True" : "False" });
        PlayPageAnalytics.OnSetSortMode(mode + (isReversed ? "_reverse" : ""));
    }

    public async Task SaveResultsAsPlaylist()
    {
        string[] songs =
        [
            .. Value.Content?["content"].Items.Where(static item => item["type"].AsText == "song")
                .Select(static card => card["id"].AsText) ?? [],
        ];
        var title = $"Save {songs.Length} songs as a playlist";
        if (await PlaylistChooser.PromptForName(title, "", false) is { } name)
            _ = RouterSingleton.PushUrl("play/playlist?id=" + PlaylistChooser.CreatePlaylist(name, songs));
    }

    /// What was typed stays.
    public void ClearFilters() => Search(static page => page with
    {
        ChordFilter = [], IsChordExclusive = null, Tags = [], VocalsMode = VocalsMode.All,
    });

    /// Back to where the learner began to search.
    public void ClearSearchFieldAndChords()
    {
        if (RouterSingleton.PlaceBehind == Start)
            RouterSingleton.PopUrl();
        else
            RouterSingleton.ReplaceCurrentUrl(Start, true);
    }

    public void ScrollToTop()
    {
        if (Browser.ScrollToTopOnReload is { } view)
            view.TweenFloat(
                () => view.NormalisedPosition.Y, y => view.NormalisedPosition = new(0, y), 1, TimeToTop);
    }

    internal static string? NormalizeApostrophes(string? text) =>
        text is null ? null : string.Concat(text.Select(static c => Apostrophes.Contains(c) ? '\'' : c));

    protected override void StartStep()
    {
        SearchInputField.Changed.AddListener(LookFor);
        Browser.Connect(Source.Cursor(static IContentData (view) => view), this);
        SubscribeWhileEnabled(Source.Cursor(static view => view.Content?["genres"]), PopulateGenres);
        SubscribeWhileEnabled(Source.Cursor(static view => view.PlayPage.SearchTerm), UpdateSearchField);
    }

    protected override void ModelDidUpdate(PlayPageViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        ClearButton.Active = newValue.PlayPage.SearchPanelMode == SearchPanelMode.Minimized;
        Changed.Raise(newValue);
    }

    private IObservable<PlayPageViewModel> Source =>
        Observable ?? throw new InvalidOperationException("The page of songs has no model.");

    private static PlayPageViewModel Searching(PlayPageViewModel view, Func<PlayPageData, PlayPageData> change) =>
        view with { PlayPage = change(view.PlayPage) with { SearchPanelMode = SearchPanelMode.Minimized } };

    private void LookFor(string text)
    {
        var term = text.Length > 0 ? NormalizeApostrophes(text) : null;
        // Told also of a text that follows from the address.
        Swap(view => view.PlayPage.SearchTerm != term
            ? Searching(view, page => page with { SearchTerm = term })
            : view);
        if (PlayPage.SearchTerm != term)
            ScrollToTop();
    }

    /// An address that looks for nothing yet asks what to look for.
    private void UpdateSearchField(string? term)
    {
        if (term?.Length == 0)
            SearchInputField.Activate();
        if (NormalizeApostrophes(SearchInputField.Text) != (term ?? ""))
            SearchInputField.Text = term ?? "";
    }

    private void PopulateGenres(JsonNode? genres)
    {
        foreach (var genre in genres?["content"].Items ?? [])
            _displayTagBySearchTag[genre["tag"].AsText] = genre["title"].AsText;
    }
}
