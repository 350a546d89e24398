using Modules.Content.Music;
using Modules.Init;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.Home;

/// <summary>A page of cards that depend on the learner's data, and update with them.</summary>
internal sealed class BrowserWithSongsView : BrowserWithSongsLink.SceneView, IContentView, IPageOpened
{
    private const float Gap = 12;
    private const float WideGap = 16;

    private readonly MutableObservable<IContentData> _pageData = new(new BrowserPageData());
    private readonly MutableObservable<DeferredData> _deferredData =
        new(new(new(), null, false, Levels is { IsResolved: true }));

    /// <summary>The page for the learner, with the data from which it was made.</summary>
    private ((JsonNode?, Learner, DeferredData) From, JsonNode? Page) _expandedPage;

    private BrowserWithSongsView() { }

    public IMutableObservable<IContentData> ContentModel => _pageData;

    public IAssetProvider Assets => SceneData.Assets;

    private static Promise? Levels => ProgressionManager.Instance?.ProgressionReadyPromise;

    /// <summary>Data that load later than the page: the learner's songs, the catalogue, the lessons and the
    /// levels.</summary>
    private readonly record struct DeferredData(
        MySongsWidgetState Songs, IMusicContentService? MusicContent, bool HasLessons, bool HasLevels);

    /// <summary>The learner's data on which the cards depend.</summary>
    private sealed record Learner(
        IAssocable<string, CompletionState> Modules, IAssocable<string, string> Lessons, int Place,
        PracticeSession Practice, bool HasTip, CategoryLevelData Levels, bool HasTrackers, TuningType Tuning,
        MySongData Songs, IAssocable<string, string> Answers)
    {
        public static Learner Of(TirroModel model) => new(
            model.ContentVisits.CollectionsCompleted, model.ContentVisits.CollectionLessonsCompleted,
            model.ContentVisits.GetPlace(
                ActivityDataManager.GetPathName(model.InstrumentDefinitionData.UkuleleTuning)),
            model.PracticeSessionData.CurrentPracticeSession, model.PracticeSessionData.ShowPracticeSessionTooltip,
            model.ProgressionData.CategoryLevelData, model.ProgressionData.UseProgressTrackers,
            model.InstrumentDefinitionData.UkuleleTuning, model.MySongs,
            model.ProfileData.UserProps);
    }

    /// <summary>Builds a page of cards that begins at <paramref name="top"/>, with one object behind the cards and one
    /// in front of them.</summary>
    /// <param name="document">The JSON file with the page's cards.</param>
    /// <param name="tabletTop">The top in a large window.</param>
    /// <param name="background">The colour behind the first card.</param>
    public static SceneObject Build(
        string name, IAssetProvider assets, string document, float top, SceneObject behind, SceneObject inFront,
        float? tabletTop = null, Colour? background = null)
    {
        SceneObject cards = new("Content") { RectNode.Fill() };
        BrowserWithSongsView view = new()
        {
            SceneData = new(assets)
            {
                OnTriggerAction = { static (id, action) => SongContextMenu.TriggerCardAction(id, action, null) },
            },
            ViewContainer = new(
                cards, () => CardList.Build(
                    HomeWidgets.Templates, TopRect(top), out var browser, Gap, wideGap: new(WideGap),
                    background: background)
                    .With(new BrowserWithSongsContent(browser))
                    .With(Responsive.Layouts(TopRect(top), TopRect(top), TopRect(tabletTop ?? top))),
                VisibilityAndActiveStatus.Nothing),
        };
        return new(name)
        {
            RectNode.Fill(), view, new ContentLoaderMixin { DefaultUrl = document }, behind, cards, inFront,
        };

        static RectNode TopRect(float top) => Anchored.Inside(0, top, 0, 0);
    }

    /// <summary>Loads the JSON file with the page's cards, which is the same for each URL. Favourites that were removed
    /// meanwhile leave the list.</summary>
    public void Opened(Url url)
    {
        if (_deferredData.Value.Songs.HasRemovedSongs(CoreModelLocator.CoreModel.Value.MySongs))
            _deferredData.Swap(static current => current with { Songs = new() });
        Object.Get<ContentLoaderMixin>()?.Load("");
    }

    public void ResetContent(JsonNode? content) => _pageData.Swap(page => page.WithContent(content));

    public void ResetUrl(string? url) => _pageData.Swap(page => page.WithUrl(url));

    /// <summary>Creates the model. Only the learner's songs can be changed; the cards are computed from them.</summary>
    public override IMutableObservable<BrowserWithSongsViewModel> CreateViewModel() =>
        BrowserWithSongsContent.CursorSongs.ZipWith(
            _pageData.Zip(CoreModelLocator.CoreModel.Cursor(Learner.Of), _deferredData),
            (songs, sources) => new BrowserWithSongsViewModel(
                songs, ExpandPage(sources.Item1.Content, sources.Item2, sources.Item3), sources.Item1.Url),
            static page => page.Songs);

    /// <summary>Keeps the content, so that the learner finds the page as it was when they come back.</summary>
    protected override void StartStep()
    {
        ShowContent = true;
        Levels?.WhenSettled(() => _deferredData.Swap(static current => current with { HasLevels = true }));
        WaitForActivityDataManager().LogErrors();
        SubscribeToUser().LogErrors();
    }

    private async Task WaitForActivityDataManager()
    {
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        _deferredData.Swap(static current => current with { HasLessons = true });
    }

    private async Task SubscribeToUser()
    {
        var services = ServiceManager.ResolveFor<BrowserWithSongsView>();
        var (user, music) = await services.Async<IAuthenticatedUser, IMusicContentService>();
        _deferredData.Swap(current => current with { MusicContent = music });
        if (Exists)
            SubscribeUntilDestroy(user, _ => _deferredData.Swap(static current => current with { Songs = new() }));
    }

    /// <summary>Returns the page with the learner's cards, or null until the lessons have loaded. It is only made again
    /// if any of the data have changed.</summary>
    private JsonNode? ExpandPage(JsonNode? document, Learner learner, DeferredData deferred)
    {
        if (document is null || !deferred.HasLessons)
            return null;
        if (_expandedPage.From != (document, learner, deferred))
        {
            var page = deferred.Songs.Process(learner.Songs, document, deferred.MusicContent);
            page = PracticeSessionWidgetState.Process(page, deferred.MusicContent);
            page = HomePageContinueWidgetState.Process(page);
            page = ProgressionWidgetState.Process(page);
            page = TodaysSongsWidgetState.Process(page);
            page = PromotionalBannerWidgetState.Process(page);
            _expandedPage = ((document, learner, deferred), RemoveUnsuitableCards(page));
        }

        return _expandedPage.Page;
    }

    /// <summary>Removes cards that aren't meant for this learner, by their answers in the onboarding.</summary>
    private static JsonNode RemoveUnsuitableCards(JsonNode page) =>
        page.With("content", page["content"].Items.Where(IsForThisLearner).ToJsonArray());

    private static bool IsForThisLearner(JsonNode item) => item["shown_for"] is not { Exists: true } json
        || new ShownFor(json) is var rule && HasAnswered(rule) != rule.Except;

    /// <summary>Whether the learner has given one of the answers. Several answers are stored with commas.</summary>
    private static bool HasAnswered(ShownFor rule) =>
        UserProps.TryGetUserProperty(rule.Key, out var answers) && answers is not null
        && rule.Values.Any(answers.Split(',').Contains);
}
