/*
 * Shows either the path or one module in the same list, depending on the URL. Opened turns the URL
 * into a file name, stores it in _requestedPage and starts the loader. ShowWhenLoaded connects the
 * browser to the content, the learner's data and that name, and passes no content while they don't
 * match. After each rendering, OnRendered adds what depends on the positions of the cards: the
 * line, the gradient and the scrolling. The filtered page in _filtered is shared by these steps.
 */
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.Learn;

using Switcher = LearnPageTuningTypeSwitcher;

/// <summary>The Learn tab: the path with its modules, and the page of each module with its lessons. JSON files describe
/// the cards, which show the learner's progress.</summary>
internal sealed class LearnPage : LifecycleBehaviour, IContentView, IContentRenderingContext, IPathLayout, IPageOpened
{
    private const string LearnUrl = "learn/";
    private const float Gap = 22;
    private const float WideGap = 24;

    /// <summary>The space above the first card, for its medal.</summary>
    private const float TopMargin = 14;

    private const float NextLessonScrollSeconds = 1;

    private readonly MutableObservable<IContentData> _content = new(new BrowserPageData());

    /// <summary>The name of the JSON file for the current URL. It is set before the file is loaded.</summary>
    private readonly Observable<string> _requestedPage = new("");

    private readonly ContentBrowserMixin _browser;
    private readonly ContentLoaderMixin _loader = new();
    private readonly GradientBackgroundGenerator _background;
    private readonly LearnCardAnimator _animator = new();
    private readonly PathHeader _pathHead = new();
    private readonly ModuleHeader _moduleHead = new();
    private readonly SceneObject _list;
    private readonly BrowserScroller _scroller;

    /// <summary>The last result of <see cref="ApplyFilters"/>, and what it was made from.</summary>
    private ((JsonNode?, Learner) From, JsonNode? Page) _filtered;

    /// <summary>The lesson to which the page has scrolled last.</summary>
    private (string Module, int Lesson) _lastShownLesson;

    /// <summary>
    /// The list must contain a scroll view, a fade and a scroller. A missing one fails here, while
    /// the page is built, and not at the first scroll.
    /// </summary>
    private LearnPage(IAssetProvider assets)
    {
        Assets = assets;
        _list = CardList.Build(Templates, RectNode.Fill(), out _browser, Gap, wideGap: new(WideGap));
        var view = _browser.ScrollToTopOnReload
            ?? throw new InvalidOperationException("The path's list has no ScrollView.");
        var edge = _list.GetBelow<ScrollFade>()
            ?? throw new InvalidOperationException("The path's list has no ScrollFade.");
        // With both values at 1, each stop gets 1 + at * (1 - 1) = 1, so the colours are opaque
        // over their whole height.
        _background = new(view, edge) { MinAlpha = 1, MaxAlpha = 1 };
        _scroller = _list.Get<BrowserScroller>()
            ?? throw new InvalidOperationException("The path's list has no BrowserScroller.");
    }

    public IMutableObservable<IContentData> ContentModel => _content;

    public IAssetProvider Assets { get; }

    public bool Animated { get; set; }

    /// <summary>
    /// This is asked of the current renderer at each read, and decides whether the line is drawn as
    /// a band for each row or from card to card.
    /// </summary>
    public bool HasColumns => _browser.ContentItemRenderer is ContentColumnBrowserRenderer;

    /// <summary>
    /// The name "learn_module" is also the item type that OnRendered looks for to find the current
    /// module, so both have to change together.
    /// </summary>
    private static ContentItemTemplate[] Templates =>
    [
        new("learn_unit_header", LearnUnitDivider.Build, LearnUnitDivider.Height)
        {
            WideHeight = LearnUnitDivider.WideHeight,
        },
        new("learn_unit_info", LearnUnitInfoBox.Build),
        new("learn_unit_duration", LearnUnitDurationText.Build, LearnUnitDurationText.Height),
        new("learn_module", ModuleCardRenderer.Build, ModuleCardRenderer.Height, IsColumnItem: true)
        {
            WideHeight = ModuleCardRenderer.WideHeight,
        },
        new("learn_diploma", DiplomaCardRenderer.Build, DiplomaCardRenderer.Height, IsColumnItem: true)
        {
            WideHeight = ModuleCardRenderer.WideHeight,
        },
        new("learn_new", LearnCardRenderer.Build, LearnCardRenderer.Height, IsColumnItem: true),
        new("baritone_complete", BaritoneCompleteRenderer.Build, BaritoneCompleteRenderer.Height),
        new("diploma_tracker", LessonPageDiplomaTracker.Build, LessonPageDiplomaTracker.Height),
        new("featured", FeaturedCardRenderer.Build, FeaturedCardRenderer.Height, IsColumnItem: true)
        {
            FillsRow = true,
        },
        new("module_end", ModuleEndCardRenderer.Build),
        new("heading", HeadingRenderer.Build, HeadingRenderer.Height),
        new("text", ContentTextRenderer.Build), new("list", ContentTextLineRenderer.Build),
        new("songs_by_id", SongCardFromId.Build),
        new("instrument", InstrumentCardRenderer.Build, InstrumentCardRenderer.Height, IsColumnItem: true)
        {
            FillsRow = true,
        },
    ];

    /// <summary>The parts of the model that the cards show.</summary>
    private sealed record Learner(
        IAssocable<string, ContentState> Pages, IAssocable<string, CompletionState> Modules,
        IAssocable<string, string> Lessons, IAssocable<string, int> Selected,
        IAssocable<string, SongSelfAssessmentEvent> Stars, IAssocable<string, DiplomaEvent> Diplomas)
    {
        /// <summary>
        /// Records compare by their members, so a change in another part of the model gives an
        /// equal Learner, and ApplyFilters can keep its result.
        /// </summary>
        public static Learner Of(TirroModel model) => new(
            model.ContentVisits.ContentVisitState, model.ContentVisits.CollectionsCompleted,
            model.ContentVisits.CollectionLessonsCompleted, model.ContentVisits.CollectionModuleSelected,
            model.ProgressionData.SongSelfAssessmentEvents, model.ProgressionData.DiplomasEvents);
    }

    public static PageEntry CreateEntry(Configuration configuration) =>
        new("learn", "Learn", () => Build(configuration.Content.ContentAssets)) { Icon = "learn" };

    /// <summary>
    /// UpdatePageState also calls this, with an empty URL, to load the path of another instrument
    /// or tab.
    /// </summary>
    public void Opened(Url url)
    {
        // An empty path or only slashes mean the path with its modules. Anything else, such as
        // "module_2.json", is a module's page.
        var isPath = url.Path.Trim('/').Length == 0;
        if (url.QueryContains("whole_path"))
        {
            // Remove the parameter from the URL. Otherwise, going back would switch to the path again.
            Switcher.ShowLearn();
            RouterSingleton.ReplaceCurrentUrl(LearnUrl, route: false);
        }

        var instrument = Switcher.Instrument.Value;
        var file = LearnUrl + (isPath ? Switcher.PageFor(instrument) : Switcher.PageFor(instrument, $"{url}"));
        // The query is cut off here as in IsLoading, so "learn/a.json?x=1" is compared as
        // "learn/a.json". The loader still gets the whole name.
        _requestedPage.Value = file.Split('?')[0];
        if (IsLoading(_content.Value, _requestedPage.Value))
            _browser.ShowLoading();
        // The headers are switched before UpdateListRect, which takes the height of the one that
        // is active.
        _pathHead.Object.Active = isPath;
        _moduleHead.Object.Active = !isPath;
        UpdateListRect();
        // When a card is scrolled to, the one before it is fully visible, too.
        _scroller.Offset = -(isPath ? ModuleCardRenderer.Height : LearnCardRenderer.Height) - Gap - TopMargin;
        _moduleHead.ShowLoading(LearnUrl + url);
        _loader.Load(file);
        // If the file is already there, the title and count appear at once. Otherwise this call
        // returns early, and OnRendered makes it again.
        UpdateModuleHead();
    }

    /// <summary>
    /// The listeners are added before the content is connected, so that the first rendering isn't
    /// missed.
    /// </summary>
    protected override void StartStep()
    {
        // The old colours have to be copied before the new page is rendered, because OnRendered
        // then replaces them.
        _browser.OnWillRenderNewPage.AddListener(() => _background.FadeOut(CardList.FadeInSeconds));
        _browser.Rendered.AddListener(OnRendered);
        ShowWhenLoaded().LogErrors();
    }

    private static SceneObject Build(IAssetProvider assets)
    {
        LearnPage page = new(assets);
        return new("Learn")
        {
            RectNode.Fill(), page, page._loader, page._animator, new Switcher(), page._background.Scene,
            page._pathHead.Object, page._moduleHead.Object, page._list,
        };
    }

    /// <summary>Shows the page once the lessons are loaded, which the cards need.</summary>
    private async Task ShowWhenLoaded()
    {
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        // The page can be destroyed during the wait. Connecting it after that would leave
        // subscriptions for a page that is gone.
        if (!Exists)
            return;
        // A change of the file, the learner's data or the requested name produces new page data.
        // While the names differ the content is null, so the cards of the last URL don't appear
        // under the new one.
        _browser.Connect(
            _content.Zip(CoreModelLocator.CoreModel.Cursor(Learner.Of)).ZipWith(_requestedPage, (shown, requested) =>
                (IContentData)new BrowserPageData(
                    IsLoading(shown.Item1, requested) ? null : ApplyFilters(shown.Item1.Content, shown.Item2),
                    shown.Item1.Url)),
            this);
        // This runs for a new page as well as for a newly completed lesson, since either can be
        // the one that completes the module.
        SubscribeWhileEnabled(
            _content.Zip(
                CoreModelLocator.CoreModel.Cursor(static model => model.ContentVisits.CollectionLessonsCompleted)),
            page => CheckCompletion(page.Item1.Content));
        SubscribeWhileEnabled(Switcher.Instrument, UpdatePageState);
        // Unlike the two subscriptions above, this one also lasts while the page is disabled, so
        // the list has the right size when the learner comes back.
        if (LayoutManager.Instance is { } layout)
            SubscribeUntilDestroy(layout.OnLayoutTypeChanged, _ => UpdateListRect());
    }

    private void UpdateListRect()
    {
        // The list and the gradient get the same header height, since the gradient begins above
        // the cards by just that much. The path's header is measured, while that of a module has a
        // fixed height.
        _background.HeaderHeight = _pathHead.Object.Active ? _pathHead.UpdateHeight() : ModuleHeader.Height;
        _list.Rect.SetOffsets(Vector2.Zero, new(0, -_background.HeaderHeight));
    }

    private void UpdatePageState(InstrumentDefinitionData instrument)
    {
        // The enum's number is used as the tab index, so its values have to follow the order of
        // the tabs.
        _pathHead.SelectedTab = (int)instrument.LearnPageState;
        // A module's page stays open when the instrument changes. Only the path is loaded again.
        if (_pathHead.Object.Active)
            Opened(Url.Parse(""));
    }

    /// <summary>Checks whether the module was completed since the page was left.</summary>
    private static void CheckCompletion(JsonNode? page)
    {
        if (page is not null)
            ContentVisitStateController.Instance?.ScanContent(page);
    }

    /// <summary>Whether the requested JSON file is still loading. Until then the page has no file, or that of the last
    /// URL.</summary>
    private static bool IsLoading(IContentData page, string requested) =>
        page.Content?["fetched_from"].AsText.Split('?')[0] != requested;

    /// <summary>Returns the page as this learner sees it. It is only computed again if the file or the learner's data
    /// have changed.</summary>
    private JsonNode? ApplyFilters(JsonNode? document, Learner learner)
    {
        // As long as both inputs are equal, the same JsonNode is returned. UpdateBackgroundLine
        // compares with it to see whether its page is still current.
        if (document is not null && _filtered.From != (document, learner))
            _filtered = ((document, learner), PathFilters.Apply(document));
        // A null document leaves the stored result alone, so it can be used again if the same
        // document comes back.
        return document is null ? null : _filtered.Page;
    }

    private void OnRendered(bool isNew)
    {
        if (_filtered.Page is not { } page)
            return;
        UpdateModuleHead();
        // A rendering that isn't new replaces the line in the same frame, so the cards are never
        // without one in between.
        if (isNew)
            CoroutineHost.InvokeDelayed(0, () => UpdateBackgroundLine(page));
        else
            SetBackgroundLine(page);
        SetGradientBackground(page);
        // Only a module's page has a title, which is also how UpdateModuleHead tells it from the
        // path.
        if (page.Has("title"))
            ShowNextLesson(page["content_tracking"]["collection"].AsText);
        else
            ShowCurrentModule([.. page["content"].Items.Where(static item => item["type"].AsText == "learn_module")]);
    }

    /// <summary>Builds the line one frame after the cards of a new page, to keep that frame short.</summary>
    private void UpdateBackgroundLine(JsonNode page)
    {
        // Within that frame the learner may have left or opened another page, and the line would
        // then be laid through the wrong cards.
        if (Exists && _filtered.Page == page)
            SetBackgroundLine(page);
    }

    private void SetBackgroundLine(JsonNode page)
    {
        var cards = _browser.ContentItemRenderer;
        // The name must match the one given in SetupLineGradients, or old lines pile up. The
        // children are copied first, because destroying them can change the list during the loop.
        foreach (var oldLine in cards.Content.Children.Where(static child => child.Name == "Background line").ToArray())
            oldLine.Destroy();
        // The nodes need the cards' final positions, so this only works after a rendering. A card
        // that isn't found counts as height 0.
        var line = new LearnBackgroundLine().SetupLineGradients(
            [.. PathLineNodes.Of(page, id => cards.FindCardCentre(id) ?? 0)], HasColumns);
        cards.Content.Add(line);
        // The line is added after the cards, so it must be moved behind them.
        line.MoveToBack();
    }

    private void SetGradientBackground(JsonNode page)
    {
        var cards = _browser.ContentItemRenderer;
        var height = cards.Content.Rect.Height;
        // The first colour has to be set before the sections, because SetGradientSections reads it
        // while it creates the stops.
        _background.BaseColorToken = _pathHead.Object.Active ? "yellow/300" : "page-sun";
        _background.SetGradientSections(PathBackgroundSections.Of(page, cards.FindCardPosition, height), height);
    }

    /// <summary>Scrolls to the learner's module on the first visit, and after another module has become the current
    /// one.</summary>
    private void ShowCurrentModule(IReadOnlyList<JsonNode> modules)
    {
        var visits = CoreModelLocator.CoreModel.ContentVisitDataCursor();
        var current = Progression.GetCurrentLearningPathCollection();
        // Once all are completed, the last module stays the current one.
        var card = current.Length == 0 ? modules.LastOrDefault()
            : modules.FirstOrDefault(module => module["module"].AsText == current);
        // The path of another instrument is still loading.
        if (card is null)
            return;
        var (path, number) = (card["learn_path"].AsText, card["module_number"].AsInt);
        var id = card["id"].AsText;
        // A card without a position hasn't been laid out, and one that is fully in view needs no
        // scrolling. In both cases the list stays where it is.
        if (!visits.Value.LearnPageFirstLoad && _browser.ContentItemRenderer.FindCardPosition(id) is { } position
            && !IsInView(position, ModuleCardRenderer.Height))
        {
            _browser.ShowCard(id);
        }

        // The model is only written if something differs. The selected modules are part of
        // Learner, so writing each time could cause a rendering that leads back here.
        if (!visits.Value.LearnPageFirstLoad || visits.Value.GetSelectedModuleForCollection(path) != number)
        {
            visits.Swap(before =>
                before.WithCollectionModuleSelected(path, number) with { LearnPageFirstLoad = true });
        }
    }

    /// <summary>Scrolls to the next lesson of a module. This happens once for each lesson.</summary>
    private void ShowNextLesson(string module)
    {
        if (ActivityDataManager.Instance is not { } path || _lastShownLesson == (module, path.GetNextLesson(module)))
            return;
        // The lesson is stored before the checks below, so it counts as shown even if its card was
        // in view. Later renderings then leave the learner's scroll position alone, until the next
        // lesson changes, say from 3 to 4.
        _lastShownLesson = (module, path.GetNextLesson(module));
        // A module without completed lessons stays at its top. The card is found by its link,
        // which must equal the lesson's URL exactly.
        if (path.ContentVisitData.Value.GetCompletedLessonsCountForCollection(module) > 0
            && path.FindLesson(_lastShownLesson.Lesson, module).Url is { Length: > 0 } lesson
            && _filtered.Page?["content"].Items.FirstOrDefault(item => item["data_link"].AsText == lesson) is { } card
            && _browser.ContentItemRenderer.FindCardPosition(card["id"].AsText) is { } position
            && !IsInView(position, LearnCardRenderer.Height))
        {
            _animator.DoScroll(_scroller, position, NextLessonScrollSeconds);
        }
    }

    /// <summary>Whether a card is fully visible above the navigation bar.</summary>
    private bool IsInView(float position, float height) =>
        _browser.ScrollToTopOnReload is { } view && position >= view.Content.Position.Y
        && position + height <= view.Content.Position.Y + view.Viewport.Height - PageFrame.BarHeight;

    private void UpdateModuleHead()
    {
        // While the file loads, the header keeps what ShowLoading has set. The path has no title,
        // so it ends here too.
        if (IsLoading(_content.Value, _requestedPage.Value) || _content.Value.Content is not { } page
            || !page.Has("title"))
        {
            return;
        }
        var module = page["content_tracking"]["collection"].AsText;
        // Without the manager the length is 0, and the count is left blank instead of showing
        // "0/0".
        var lessons = ActivityDataManager.Instance?.GetCollectionLength(module) ?? 0;
        var done = CoreModelLocator.CoreModel.Value.ContentVisits.GetCompletedLessonsCountForCollection(module);
        // The count is capped at the length: 3 of 8 gives "3/8", and 9 of 8 gives "8/8".
        _moduleHead.Show(page["title"].AsText, lessons > 0 ? $"{Math.Min(done, lessons)}/{lessons}" : "");
    }
}
