using Modules.Audio.Tuner;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Rewards;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// <summary>A document whose cards are about the learner, and follow what they do.</summary>
internal sealed class BrowserWithSongsView : BrowserWithSongsLink.SceneView, IContentView, IPageOpened
{
    private const float Gap = 12;
    private const float WideGap = 16;

    private readonly MutableObservable<IContentData> _pageData = new(new BrowserPageData());
    private readonly MutableObservable<Surroundings> _surroundings =
        new(new(new(), null, false, Levels is { IsResolved: true }));

    private ((JsonNode?, Learner, Surroundings) From, JsonNode? Page) _shown;

    private BrowserWithSongsView() { }

    public IMutableObservable<IContentData> ContentModel => _pageData;

    public IAssetProvider Assets => SceneData.Assets;

    private static Promise? Levels => ProgressionManager.Instance?.ProgressionReadyPromise;

    /// <summary>Another learner has other songs. The catalogue, the lessons and the rules of levels may come later than
    /// the page.</summary>
    private readonly record struct Surroundings(
        MySongsWidgetState Songs, IMusicContentService? MusicContent, bool HasLessons, bool HasLevels);

    /// <summary>What the cards tell about.</summary>
    private sealed record Learner(
        IAssocable<string, CompletionState> Modules, IAssocable<string, string> Lessons, int FirstModule,
        PracticeSession Practice, bool HasTip, CategoryLevelData Levels, bool HasTrackers, TuningType Tuning,
        MySongData Songs, IAssocable<string, string> Answers)
    {
        public static Learner Of(TirroModel model) => new(
            model.ContentVisits.CollectionsCompleted, model.ContentVisits.CollectionLessonsCompleted,
            model.ContentVisits.GetFirstModule(
                ActivityDataManager.PathOf(model.InstrumentDefinitionData.UkuleleTuning)),
            model.PracticeSessionData.CurrentPracticeSession, model.PracticeSessionData.ShowPracticeSessionTooltip,
            model.ProgressionData.CategoryLevelData, model.ProgressionData.UseProgressTrackers,
            model.InstrumentDefinitionData.UkuleleTuning, model.MySongs,
            model.ProfileData.UserProps);
    }

    /// <summary>The cards begin so far down; what else stands on the page is drawn below and above them.</summary>
    /// <param name="tabletTop">Where there is more room.</param>
    /// <param name="ground">The colour behind the first card.</param>
    public static SceneObject Build(
        string name, IAssetProvider assets, string document, float top, SceneObject below, SceneObject above,
        float? tabletTop = null, Colour? ground = null)
    {
        SceneObject cards = new("Content") { RectNode.Fill() };
        BrowserWithSongsView view = new()
        {
            SceneData = new(assets)
            {
                OnTriggerAction = { static (id, wanted) => SongContextMenu.TriggerCardAction(id, wanted, null) },
            },
            ViewContainer = new(
                cards, () => CardList.Build(
                    HomeWidgets.Templates, At(top), out var browser, Gap, wideGap: new(WideGap), ground: ground)
                    .With(new BrowserWithSongsContent(browser))
                    .With(Responsive.Layouts(At(top), At(top), At(tabletTop ?? top))),
                VisibilityAndActiveStatus.Nothing),
        };
        return new(name)
        {
            RectNode.Fill(), view, new ContentLoaderMixin { DefaultUrl = document }, below, cards, above,
        };

        static RectNode At(float top) => Anchored.Inside(0, top, 0, 0);
    }

    public void Opened(Url address) => Object.Get<ContentLoaderMixin>()?.Load("");

    public void ResetContent(JsonNode? content) => _pageData.Swap(page => page.WithContent(content));

    public void ResetUrl(string? url) => _pageData.Swap(page => page.WithUrl(url));

    /// <summary>Only the learner's songs are written; the document follows from them.</summary>
    public override IMutableObservable<BrowserWithSongsViewModel> CreateViewModel() =>
        BrowserWithSongsContent.CursorSongs.ZipWith(
            _pageData.Zip(CoreModelLocator.CoreModel.Cursor(Learner.Of), _surroundings),
            (songs, given) => new BrowserWithSongsViewModel(
                songs, ExpandPage(given.Item1.Content, given.Item2, given.Item3), given.Item1.Url),
            static page => page.Songs);

    /// <summary>The content stays, for whoever comes back goes on where they were.</summary>
    protected override void StartStep()
    {
        ShowContent = true;
        Levels?.WhenSettled(() => _surroundings.Swap(static present => present with { HasLevels = true }));
        WaitForActivityDataManager().LogErrors();
        SubscribeToUser().LogErrors();
    }

    private async Task WaitForActivityDataManager()
    {
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        _surroundings.Swap(static present => present with { HasLessons = true });
    }

    private async Task SubscribeToUser()
    {
        var services = ServiceManager.ResolveFor<BrowserWithSongsView>();
        var (user, music) = await services.Async<IAuthenticatedUser, IMusicContentService>();
        _surroundings.Swap(present => present with { MusicContent = music });
        if (Exists)
            SubscribeUntilDestroy(user, _ => _surroundings.Swap(static present => present with { Songs = new() }));
    }

    private JsonNode? ExpandPage(JsonNode? document, Learner learner, Surroundings given)
    {
        if (document is null || !given.HasLessons)
            return null;
        if (_shown.From != (document, learner, given))
        {
            _shown = ((document, learner, given), ForThisLearner(JsonMacroExpand.PerformContentMacroExpansion(
                document, HomeWidgets.Macros(given.Songs, given.MusicContent, given.HasLevels))));
        }

        return _shown.Page;
    }

    /// <summary>Some cards are for those who have answered a question at the start in some way, or for all
    /// others.</summary>
    private static JsonNode ForThisLearner(JsonNode page) =>
        page.With("content", page["content"].Items.Where(IsForThisLearner).ToJsonArray());

    private static bool IsForThisLearner(JsonNode item) => item["shown_for"] is not { Exists: true } rule
        || HasAnswered(rule) != rule["except"].AsBool;

    /// <summary>Some questions take several answers, which are kept side by side.</summary>
    private static bool HasAnswered(JsonNode rule) =>
        UserProps.TryGetUserProperty(rule["key"].AsText, out var answers) && answers is not null
        && rule["values"].Items.Any(value => answers.Split(',').Contains(value.AsText));
}
