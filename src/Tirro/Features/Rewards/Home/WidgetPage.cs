/*
 * Shows a document of cards that change with the learner's progress. The loader is given the
 * document's address, and Begin joins the loaded content with a Learner, the extract of the core
 * model that the cards depend on. Each change of either passes through Processed, which expands
 * the macros, filters the cards and hands the page to the browser. The last result is kept in
 * _shown, so that equal input does not build the page again.
 */
using Modules.Audio.Tuner;
using Orvo.Remoting.Storage;
using Tirro.Browser;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Rewards;

using Orvo.Core;

/// A document whose cards are about the learner, and follow what they do.
internal sealed class WidgetPage : LifecycleBehaviour, IContentView, IContentRenderingContext, IOpened
{
    private readonly MutableObservable<IContentData> _content = new(new BrowserPageData());
    private readonly ContentLoaderMixin _loader;
    private readonly ContentBrowserMixin _browser;
    private readonly SceneObject _list;
    /// <summary>
    /// The last page together with the document and learner it was made from; the two are replaced
    /// as one, so they belong together.
    /// </summary>
    private ((JsonNode?, Learner) From, JsonNode? Page) _shown;

    private WidgetPage(IAssetProvider assets, string document, RectNode place)
    {
        Assets = assets;
        _loader = new() { DefaultUrl = document };
        _list = CardList.Build(HomeWidgets.Templates, place, out _browser, 12);
    }

    public IMutableObservable<IContentData> ContentModel => _content;

    public IAssetProvider Assets { get; }

    public bool Animated { get; set; }

    /// What the cards tell about.
    private readonly record struct Learner(
        IAssocable<string, CompletionState> Modules, IAssocable<string, string> Lessons, PracticeSession Practice,
        CategoryLevelData Levels, bool HasTrackers, TuningType Tuning, IAssocable<string, string> Answers)
    {
        /// <summary>
        /// A card that depends on anything else in the model needs another member here. Otherwise
        /// Processed sees an equal learner and hands out the earlier page.
        /// </summary>
        public static Learner Of(TirroModel model) => new(
            model.ContentVisits.CollectionsCompleted, model.ContentVisits.CollectionLessonsCompleted,
            model.PracticeSessionData.CurrentPracticeSession, model.ProgressionData.CategoryLevelData,
            model.ProgressionData.UseProgressTrackers, model.InstrumentDefinitionData.UkuleleTuning,
            model.ProfileData.UserProps);
    }

    /// The place is that of the cards; what else stands on the page is drawn below and above them.
    public static SceneObject Build(
        string name, IAssetProvider assets, string document, RectNode place, SceneObject below, SceneObject above)
    {
        WidgetPage page = new(assets, document, place);
        return new(name) { RectNode.Fill(), page, page._loader, below, page._list, above };
    }

    /// <summary>
    /// The address is not used, as the document was settled when the page was built.
    /// </summary>
    public void Opened(Url address) => _loader.Load("");

    protected override void StartStep() => Begin().LogErrors();

    private async Task Begin()
    {
        // The path's data is awaited before the first cards are made. Without a manager there is
        // nothing to wait for.
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        // The page may have been destroyed during the wait.
        if (Exists)
            _browser.Connect(
                _content.ZipWith(CoreModelLocator.CoreModel.Cursor(Learner.Of), (page, learner) =>
                    (IContentData)new BrowserPageData(Processed(page.Content, learner), page.Url)),
                this);
    }

    private JsonNode? Processed(JsonNode? document, Learner learner)
    {
        // Records compare by their members, so a new Learner with equal members counts as the
        // same. Macros are expanded before the filter, which therefore also applies to cards that
        // a macro brings in.
        if (document is not null && _shown.From != (document, learner))
            _shown = ((document, learner),
                ForThisLearner(JsonMacroExpand.PerformContentMacroExpansion(document, HomeWidgets.Macros)));
        return document is null ? null : _shown.Page;
    }

    /// Some cards are for those who have answered a question at the start in some way, or for all others.
    private static JsonNode ForThisLearner(JsonNode page) => JsonNode.Object(page.Members.Select(member => (member.Key,
        member.Key != "content" ? member.Value : member.Value.Items.Where(IsForThisLearner).ToJsonArray())));

    /// <summary>
    /// An item without a rule is shown to everyone. Otherwise "except" turns the rule round: if the
    /// learner gave one of the values, the card appears when it is false and is left out when it is
    /// true.
    /// </summary>
    private static bool IsForThisLearner(JsonNode item) => item["shown_for"] is not { Exists: true } rule
        || UserPropVisibilityModifier.HasAnswered(
            rule["key"].AsText, rule["values"].Items.Select(static value => value.AsText)) != rule["except"].AsBool;
}
