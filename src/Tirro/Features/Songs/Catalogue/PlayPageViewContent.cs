using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

using Orvo.Core;

/// <summary>The content of the songs page: a search field, chords, filters, and the songs that were found.</summary>
public sealed class PlayPageViewContent : PlayPageLink.Content, IFavouriteContext, ICardActionContext
{
    internal const string SongsUrl = "play/";
    private const float ScrollToTopSeconds = 0.3f;
    private const string FiltersType = "browser_filters";
    private const float FieldTop = 14;
    private const float FieldWidth = 320;
    private const float TabletFieldWidth = 440;

    /// <summary>The width of the filter button beside the search field on a phone.</summary>
    private const float FilterButtonWidth = 72;

    private const float ListTop = 170;

    /// <summary>The distance of the search field from the upper edge in a wide window, which equals its other
    /// margins.</summary>
    private const float TabletTop = 23;
    private const float TabletListTop = 175;
    private const float WideListTop = 84;

    /// <summary>Characters that keyboards insert in place of an apostrophe.</summary>
    private const string Apostrophes = "\u2019\u2018\u2032\u2035\u00B4`";

    private readonly Dictionary<string, string> _displayTagBySearchTag = [];
    private readonly ChordFilter _chordFilter;
    private readonly SceneObject _clearButton;
    private readonly ContentBrowserMixin _browser;

    /// <summary>The filters beside the search field. Without enough space they are the first item of the list
    /// instead.</summary>
    private readonly SceneObject _filters = BrowserFilterRenderer.Build();

    private readonly MutableObservable<bool> _hasSpaceForFilters = new(false);

    /// <summary>The last result of <see cref="RemoveFilters"/>, and the page from which it was made.</summary>
    private (JsonNode? From, JsonNode? Page) _withoutFilters;

    public PlayPageViewContent()
    {
        var list = CardList.Build(Templates, Anchored.Inside(0, ListTop, 0, 0), out _browser);
        list.Add(Responsive.Layouts(
            list.Rect, Anchored.Inside(0, WideListTop, 0, 0), Anchored.Inside(0, TabletListTop, 0, 0)));
        var search = Fields.Search(
            "Songs, artists, chords", static _ => { }, Anchored.Top(Fields.Height), rightMargin: Buttons.IconSize + 4);
        SearchInputField = search.Get<TextField>() ?? throw new InvalidOperationException("Nothing to type into.");
        search.Rect.SetOffsets(new(PageFrame.Margin, -FieldTop - Fields.Height), new(-FilterButtonWidth, -FieldTop));
        search.Add(Responsive.Layouts(
            search.Rect, Anchored.TopLeft(PageFrame.Margin, FieldTop, FieldWidth, Fields.Height),
            Anchored.TopLeft(PageFrame.Margin, TabletTop, TabletFieldWidth, Fields.Height)));
        var filters = Buttons.Round(
            "filter", () => SettingsPanelActive.Value = true,
            Anchored.TopRight(
                FilterButtonWidth - 8 - Buttons.RoundSize, FieldTop, Buttons.RoundSize, Buttons.RoundSize),
            "white/default", "blue/700");
        filters.Add(
            Responsive.Layouts(filters.Rect, Beside(FieldWidth, FieldTop), Beside(TabletFieldWidth, TabletTop)));
        _clearButton = Buttons.Icon(
            "close", ClearSearchFieldAndChords, Anchored.Right(2, Buttons.IconSize, Buttons.IconSize));
        _chordFilter = new(SetChords);
        const float chipsTop = TabletTop + (Fields.Height - BrowserFilterRenderer.Height) / 2;
        _filters.Rect.SetOffsets(
            new(PageFrame.Margin + TabletFieldWidth + FilterButtonWidth + 8, -chipsTop - BrowserFilterRenderer.Height),
            new(-PageFrame.Margin, -chipsTop));
        SceneObject head =
            new("Head") { Anchored.Top(ListTop), new MatchListWidth(), search.With(_clearButton), filters };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Content")
        {
            RectNode.Fill(), this, head.With(_filters, _chordFilter.Object), list,
        };

        static RectNode Beside(float field, float top) =>
            Anchored.TopLeft(PageFrame.Margin + field + 8, top, Buttons.RoundSize, Buttons.RoundSize);
    }

    private static ContentItemTemplate[] Templates =>
    [
        new("song", SongCardRenderer.Build, SongCardRenderer.Height, IsColumnItem: true),
        new("empty_search", EmptySearchRenderer.Build, EmptySearchRenderer.Height),
        new(FiltersType, BrowserFilterRenderer.Build, BrowserFilterRenderer.Height),
        new("browser_header", SongBrowserHeadingRenderer.Build, SongBrowserHeadingRenderer.Height),
        new("heading", HeadingRenderer.Build, HeadingRenderer.Height),
        new("horizontal_list", static () => HorizontalListRenderer.Build()),
        new("genre_carousel", GenreCarouselRenderer.Build),
        new("paragraph", ParagraphRenderer.Build), new("songs_by_id", SongCardFromId.Build),
        new("clear_filters", ClearFiltersRenderer.Build, ClearFiltersRenderer.Height),
        new("hidden_songs", HiddenSongsRenderer.Build, HiddenSongsRenderer.Height),
        new(
            "self_assessment_songs", SelfAssessmentSongsListRenderer.Build, SelfAssessmentSongsListRenderer.Height),
    ];

    public TextField SearchInputField { get; }

    public IAssetProvider Assets => SceneData.Assets;

    public bool Animated { get; set; }

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites();

    /// <summary>Whether the sheet with the filters and the sorting is open.</summary>
    public Observable<bool> SettingsPanelActive { get; } = new();

    public PlayPageData PlayPage => Value.PlayPage;

    /// <summary>The search, which can be observed and changed.</summary>
    public IMutableObservable<PlayPageData> PlayPageCursor => this.CursorGetSet(
        static view => view.PlayPage, static (view, page) => view with { PlayPage = page });

    /// <summary>The names of the genres, by tag.</summary>
    public IReadOnlyDictionary<string, string> Genres => _displayTagBySearchTag;

    public bool PrefersExtendedChords =>
        SearchParameters.ResolvePreferExtended(PlayPage.PreferExtendedChords) == bool.TrueString;

    /// <summary>Raised after any change of the page.</summary>
    public SceneEvent<PlayPageViewModel> Changed { get; } = new();

    public int SongCount => Value.Content?["content"].Items.Count(static item => item["type"].AsText == "song") ?? 0;

    /// <summary>Returns the name of a search tag for the learner. Genres have a name of their own; of other tags only
    /// the first letter is changed to a capital.</summary>
    public string GetDisplayTag(string searchTag) =>
        _displayTagBySearchTag.GetValueOrDefault(searchTag, searchTag.Length > 0
            ? char.ToUpperInvariant(searchTag[0]) + searchTag[1..]
            : "");

    public void CloseSettingsPanel() => SettingsPanelActive.Value = false;

    /// <summary>Changes the search, and shows the results from the top.</summary>
    public void Search(Func<PlayPageData, PlayPageData> change)
    {
        PlayPageCursor.Swap(page => WithMinimizedPanel(change(page)));
        ShowFromTop();
    }

    /// <summary>Shows the songs that were found, or all if nothing was chosen.</summary>
    public void ShowResults()
    {
        if (!PlayPage.IsSearch)
            Search(static page => page);
    }

    /// <summary>Finds songs that need no other chords than these.</summary>
    public void SetChords(IReadOnlyCollection<string> chords) => Search(page => page with
    {
        ChordFilter = chords,
        IsChordExclusive = chords.Count > 0 ? "true" : null,
    });

    public void RemoveChord(string chord) =>
        SetChords([.. (PlayPage.ChordFilter ?? []).Where(other => other != chord)]);

    public void ToggleGenre(string tag, bool isOn)
    {
        Search(page => page with
        {
            Tags = [.. (page.Tags ?? []).Where(other => other != tag).Concat(isOn ? [tag] : [])],
        });
        if (isOn)
            PlayPageAnalytics.OnSetGenreFilters(tag);
    }

    /// <summary>Filters songs by vocals. From then on, songs are also played with or without vocals.</summary>
    public void SetVocalsMode(VocalsMode mode)
    {
        Search(page => page with { VocalsMode = mode });
        if (mode != VocalsMode.All)
        {
            CoreModelLocator.CoreModel.CursorTirrookeData().Swap(data => data with
            {
                StreamVersioPreference =
                    mode == VocalsMode.VocalsOnly ? SongStreamVersion.BandFull : SongStreamVersion.BandNoVocals,
            });
        }

        PlayPageAnalytics.OnSetVocalMode(mode.ToString());
    }

    /// <summary>Prefers songs with extended chords. Without a value in the URL, the learner's general setting
    /// counts.</summary>
    public void SetExtendedChords(bool isOn) => Search(page => page with { PreferExtendedChords = $"{isOn}" });

    public void SetSortingMode(SortingMode mode, bool isReversed)
    {
        Search(page => page with { SortingMode = mode, SortReverse = isReversed ? "True" : "False" });
        PlayPageAnalytics.OnSetSortMode(mode + (isReversed ? "_reverse" : ""));
    }

    public void TriggerAction(string cardId, object parameters) =>
        SceneData.OnTriggerAction.Raise(cardId, parameters);

    /// <summary>Saves the songs that were found as a playlist, once the learner has given it a name.</summary>
    public void SaveResultsAsPlaylist()
    {
        string[] songs =
        [
            .. Value.Content?["content"].Items.Where(static item => item["type"].AsText == "song")
                .Select(static card => card["id"].AsText) ?? [],
        ];
        TriggerAction("", new PlaylistData("", PlaylistData.Now, null, songs));
    }

    /// <summary>Clears all filters, but not the search text.</summary>
    public void ClearFilters() => Search(WithoutFilters);

    /// <summary>Clears the filters and the sorting. A search text or a list such as "New songs" stays; without one,
    /// returns to the list of all songs.</summary>
    public void ClearSettings()
    {
        if (PlayPage is { SearchTerm: null or "", SongSubset: null or { Count: 0 }, ShowHidden: not "true" })
        {
            ClearSearchFieldAndChords();
        }
        else
        {
            Search(static page =>
                WithoutFilters(page) with { SortingMode = SortingMode.Relevance, SortReverse = null });
        }
    }

    /// <summary>Ends the search, and returns to the list of all songs.</summary>
    public void ClearSearchFieldAndChords() => RouterSingleton.ReturnTo(SongsUrl);

    public void ScrollToTop()
    {
        if (_browser.ScrollToTopOnReload is { } view)
        {
            view.TweenFloat(
                () => view.NormalisedPosition.Y, y => view.NormalisedPosition = new(0, y), 1, ScrollToTopSeconds);
        }
    }

    /// <summary>Replaces characters that keyboards insert for an apostrophe by a plain one.</summary>
    internal static string? NormalizeApostrophes(string? text) =>
        text is null ? null : string.Concat(text.Select(static c => Apostrophes.Contains(c) ? '\'' : c));

    protected override void StartStep()
    {
        SearchInputField.Changed.AddListener(SearchFor);
        SubscribeUntilDestroy(SettingsPanelActive, new PlayPageSettingsPanel(this).SetPanelVisible);
        if (LayoutManager.Instance is { } layout)
        {
            UpdateSpaceForFilters();
            SubscribeUntilDestroy(layout.OnLayoutTypeChanged, _ => UpdateSpaceForFilters());
        }

        _browser.Connect(
            ModelSource.Zip(_hasSpaceForFilters).Cursor(page =>
                page.Item2 ? new BrowserPageData(RemoveFilters(page.Item1.Content), page.Item1.Url)
                    : (IContentData)page.Item1),
            this);
        SubscribeWhileEnabled(ModelSource.Cursor(static view => view.Content?["genres"]), PopulateGenreDropdown);
        SubscribeWhileEnabled(PlayPageCursor.CursorSearchTerm(), UpdateSearchField);
        SubscribeWhileEnabled(
            ModelSource.Cursor(static view => view.Content).Zip(_hasSpaceForFilters),
            page => ShowFilters(page.Item2 ? page.Item1 : null));

        void UpdateSpaceForFilters() =>
            _hasSpaceForFilters.Swap(static _ => LayoutManager.Instance is { IsTablet: true });
    }

    protected override void ModelDidUpdate(PlayPageViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        _clearButton.Active = newValue.PlayPage.IsSearch;
        _chordFilter.Show(newValue.PlayPage.ChordFilter);
        Changed.Raise(newValue);
    }

    private IObservable<PlayPageViewModel> ModelSource =>
        Observable ?? throw new InvalidOperationException("The page of songs has no model.");

    private static PlayPageData WithMinimizedPanel(PlayPageData page) =>
        page with { SearchPanelMode = SearchPanelMode.Minimized };

    private static PlayPageData WithoutFilters(PlayPageData page) =>
        page with { ChordFilter = [], IsChordExclusive = null, Tags = [], VocalsMode = VocalsMode.All };

    private void SearchFor(string text)
    {
        var term = text.Length > 0 ? NormalizeApostrophes(text) : null;
        // Also called for a text that was set from the URL.
        PlayPageCursor.Swap(
            page => page.SearchTerm != term ? WithMinimizedPanel(page with { SearchTerm = term }) : page);
        if (PlayPage.SearchTerm != term)
            ShowFromTop();
    }

    /// <summary>Scrolls to the top of the results. Without a search, nothing has to scroll.</summary>
    private void ShowFromTop()
    {
        if (PlayPage.IsSearch)
            ScrollToTop();
    }

    /// <summary>Updates the search field from the URL. An empty search focuses the field.</summary>
    private void UpdateSearchField(string? term)
    {
        if (term?.Length == 0)
            SearchInputField.Activate();
        if (NormalizeApostrophes(SearchInputField.Text) != (term ?? ""))
            SearchInputField.Text = term ?? "";
    }

    private JsonNode? RemoveFilters(JsonNode? page)
    {
        if (page is null)
            return null;
        if (_withoutFilters.From != page)
        {
            _withoutFilters = (page, page.With("content", page["content"].Items
                .Where(static item => item["type"].AsText != FiltersType).ToJsonArray()));
        }

        return _withoutFilters.Page;
    }

    private void ShowFilters(JsonNode? content)
    {
        var item = content?["content"].Items.FirstOrDefault(static item => item["type"].AsText == FiltersType);
        _filters.Active = item is not null;
        if (item is not null)
            _filters.Get<BrowserFilterRenderer>()?.Render(item, this);
    }

    /// <summary>Reads the names of the genres, by their search tags.</summary>
    private void PopulateGenreDropdown(JsonNode? genres)
    {
        foreach (var genre in genres?["content"].Items ?? [])
            _displayTagBySearchTag[genre["tag"].AsText] = genre["title"].AsText;
    }
}
