/*
 * Shows a document of cards and rebuilds it whenever the learner's data or its surroundings
 * change. The loader is started by Opened, and the raw document is held in _content. Begin joins
 * that document with a Learner taken from the core model and with _surroundings, and passes each
 * combination through Processed to the card browser. Processed expands the macros, drops cards
 * meant for other learners, and keeps its last result. Services that arrive late change
 * _surroundings, which sends the page through the same path again.
 */
using Modules.Audio.Tuner;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Browser;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Rewards;

using Orvo.Core;

/// <summary>A document whose cards are about the learner, and follow what they do.</summary>
internal sealed class WidgetPage : LifecycleBehaviour, IContentView, IFavouriteContext, IMySongsModeContext, IOpened
{
    /// <summary>
    /// Holds the document before macros are expanded. The processed page goes to the browser and is
    /// not written back here, so each change starts again from the raw cards.
    /// </summary>
    private readonly MutableObservable<IContentData> _content = new(new BrowserPageData());
    private readonly ContentLoaderMixin _loader;
    private readonly ContentBrowserMixin _browser;
    private readonly SceneObject _list;
    private readonly MutableObservable<Surroundings> _surroundings =
        new(new(new(), null, Levels is { IsResolved: true }));

    /// <summary>
    /// The last inputs of Processed and the page made from them. At first the document in it is
    /// null, which Processed never compares with, so the first real document is always expanded.
    /// </summary>
    private ((JsonNode?, Learner, Surroundings) From, JsonNode? Page) _shown;

    private WidgetPage(IAssetProvider assets, string document, RectNode place)
    {
        Assets = assets;
        _loader = new() { DefaultUrl = document };
        _list = CardList.Build(HomeWidgets.Templates, place, out _browser, 12);
    }

    public IMutableObservable<IContentData> ContentModel => _content;

    public IAssetProvider Assets { get; }

    public bool Animated { get; set; }

    public IMutableObservable<IAssocable<string, DateTime>> Favourites { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorFavourites();

    public IMutableObservable<MySongsMode> MySongsMode { get; } =
        CoreModelLocator.CoreModel.CursorMySongs().CursorMySongsMode();

    /// <summary>
    /// Looked up at each use, and null while there is no ProgressionManager.
    /// </summary>
    private static Promise? Levels => ProgressionManager.Instance?.ProgressionReadyPromise;

    /// <summary>Another learner has other songs, and the catalogue and the rules of levels may come later than the
    /// page.</summary>
    private readonly record struct Surroundings(MySongsWidgetState Songs, IMusicContentService? Music, bool HasLevels);

    /// <summary>What the cards tell about.</summary>
    private sealed record Learner(
        IAssocable<string, CompletionState> Modules, IAssocable<string, string> Lessons, PracticeSession Practice,
        bool HasTip, CategoryLevelData Levels, bool HasTrackers, TuningType Tuning, MySongData Songs,
        IAssocable<string, string> Answers)
    {
        /// <summary>
        /// Records are equal if their members are, so a change elsewhere in the model gives an
        /// equal Learner and the page is kept. A card that depends on another part of the model
        /// needs that part here, or it goes stale.
        /// </summary>
        public static Learner Of(TirroModel model) => new(
            model.ContentVisits.CollectionsCompleted, model.ContentVisits.CollectionLessonsCompleted,
            model.PracticeSessionData.CurrentPracticeSession, model.PracticeSessionData.ShowPracticeSessionTooltip,
            model.ProgressionData.CategoryLevelData, model.ProgressionData.UseProgressTrackers,
            model.InstrumentDefinitionData.UkuleleTuning, model.MySongs,
            model.ProfileData.UserProps);
    }

    /// <summary>The place is that of the cards; what else stands on the page is drawn below and above them.</summary>
    public static SceneObject Build(
        string name, IAssetProvider assets, string document, RectNode place, SceneObject below, SceneObject above)
    {
        WidgetPage page = new(assets, document, place);
        return new(name) { RectNode.Fill(), page, page._loader, below, page._list, above };
    }

    public void Opened(Url address) => _loader.Load("");

    protected override void StartStep() => Begin().LogErrors();

    private async Task Begin()
    {
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        // The page may have been destroyed during the wait.
        if (!Exists)
            return;
        // Connected before the services are awaited, so the cards can appear while Music is still
        // null.
        _browser.Connect(
            _content.ZipWith(
                CoreModelLocator.CoreModel.Cursor(Learner.Of).Zip(_surroundings), (page, given) =>
                    (IContentData)new BrowserPageData(Processed(page.Content, given.Item1, given.Item2), page.Url)),
            this);
        Levels?.WhenSettled(() => _surroundings.Swap(static present => present with { HasLevels = true }));
        var services = ServiceManager.ResolveFor<WidgetPage>();
        var (user, music) = await services.Async<IAuthenticatedUser, IMusicContentService>();
        _surroundings.Swap(present => present with { Music = music });
        // Another user gets a fresh songs state, while Music and HasLevels stay as they are.
        SubscribeUntilDestroy(user, _ => _surroundings.Swap(static present => present with { Songs = new() }));
    }

    private JsonNode? Processed(JsonNode? document, Learner learner, Surroundings given)
    {
        // Macros are expanded before the filter runs, so cards that a macro produces can carry a
        // shown_for rule too.
        if (document is not null && _shown.From != (document, learner, given))
            _shown = ((document, learner, given), ForThisLearner(JsonMacroExpand.PerformContentMacroExpansion(
                document, HomeWidgets.Macros(given.Songs, given.Music, given.HasLevels))));
        return document is null ? null : _shown.Page;
    }

    /// <summary>Some cards are for those who have answered a question at the start in some way, or for all
    /// others.</summary>
    private static JsonNode ForThisLearner(JsonNode page) =>
        page.With("content", page["content"].Items.Where(IsForThisLearner).ToJsonArray());

    /// <summary>
    /// An item without a rule is for everyone. With "except" true, a learner who gave one of the
    /// values gets true != true and doesn't see the card, while one who never answered does.
    /// </summary>
    private static bool IsForThisLearner(JsonNode item) => item["shown_for"] is not { Exists: true } rule
        || HasAnswered(rule) != rule["except"].AsBool;

    /// <summary>Some questions take several answers, which are kept side by side.</summary>
    private static bool HasAnswered(JsonNode rule) =>
        UserProps.TryGetUserProperty(rule["key"].AsText, out var answers) && answers is not null
        && rule["values"].Items.Any(value => answers.Split(',').Contains(value.AsText));
}
