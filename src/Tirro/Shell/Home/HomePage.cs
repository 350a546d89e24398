/*
 * Shows the home document as a list of cards that follow the learner's progress. Opening the page
 * makes the loader fetch the document into the content model. Begin joins that model with a
 * selection of the learner's data, and each new pair passes through Processed, which replaces the
 * macros before the browser gets the page. Loading and connecting may finish in either order,
 * because the model keeps the document.
 */
using Modules.Audio.Tuner;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Browser;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Rewards;
using Tirro.UI;

namespace Tirro.Shell;

using Orvo.Core;

/// Greets the learner, and knows what to do next: a document whose cards are about the learner.
internal sealed class HomePage : LifecycleBehaviour, IContentView, IContentRenderingContext, IOpened
{
    private const float Top = 74;

    private readonly MutableObservable<IContentData> _content = new(new BrowserPageData());
    private readonly ContentLoaderMixin _loader = new() { DefaultUrl = "home.json" };
    private readonly ContentBrowserMixin _browser;
    private readonly SceneObject _list;
    /// <summary>
    /// The last expanded page with the document and learner it was made from, so that equal inputs
    /// give the same page object again.
    /// </summary>
    private ((JsonNode?, Learner) From, JsonNode? Page) _shown;

    private HomePage(IAssetProvider assets)
    {
        Assets = assets;
        _list = CardList.Build(
            [.. HomeWidgets.Templates, new("heading", HeadingRenderer.Build, HeadingRenderer.Height)],
            Place.Inside(0, Top, 0, 0), out _browser, 12);
    }

    public IMutableObservable<IContentData> ContentModel => _content;

    public IAssetProvider Assets { get; }

    public bool Animated { get; set; }

    /// What the cards tell about.
    private readonly record struct Learner(
        IAssocable<string, CompletionState> Modules, IAssocable<string, string> Lessons, PracticeSession Practice,
        CategoryLevelData Levels, bool HasTrackers, TuningType Tuning)
    {
        /// <summary>
        /// These values decide when the page is expanded again. A macro that depends on other model
        /// data needs a field here, or its cards stay as they were when that data changes.
        /// </summary>
        public static Learner Of(TirroModel model) => new(
            model.ContentVisits.CollectionsCompleted, model.ContentVisits.CollectionLessonsCompleted,
            model.PracticeSessionData.CurrentPracticeSession, model.ProgressionData.CategoryLevelData,
            model.ProgressionData.UseProgressTrackers, model.InstrumentDefinitionData.UkuleleTuning);
    }

    public static PageEntry Of(Configuration configuration) =>
        new("home", "Home", () => Build(configuration.Content.ContentAssets)) { Icon = "home" };

    /// <summary>
    /// The loader turns the empty address into DefaultUrl, "home.json". Opening the page again
    /// doesn't fetch it again, unless the last fetch failed.
    /// </summary>
    public void Opened(Url address) => _loader.Load("");

    protected override void StartStep() => Begin().LogErrors();

    private static SceneObject Build(IAssetProvider assets)
    {
        HomePage page = new(assets);
        var top = Greeting.Build();
        top.Add(Place.Top(66, 0, PageFrame.Margin));
        // The page and its loader must be on the same object, since the loader finds its
        // IContentView, and through it the model and assets, with Object.Get.
        return new("Home")
        {
            RectNode.Fill(), page, page._loader,
            new SceneObject("Sky") { Place.Top(240), new RoundedImage { Gradient = Looks.Gradient("sunrise") } },
            page._list,
            top.With(
                ProgressionHeader.Build(Place.Right(40, ProgressionHeader.Width, 44)),
                Buttons.Icon("menu", MainMenu.Open, Place.Right(-8, 44, 44))),
        };
    }

    private async Task Begin()
    {
        if (ActivityDataManager.Instance is { } path)
            await path.DataLoaded;
        // The page may have gone during the wait, so it is connected only if it still exists.
        if (Exists)
            _browser.Connect(
                _content.ZipWith(CoreModelLocator.CoreModel.Cursor(Learner.Of), (page, learner) =>
                    (IContentData)new BrowserPageData(Processed(page.Content, learner), page.Url)),
                this);
    }

    private JsonNode? Processed(JsonNode? document, Learner learner)
    {
        // The document is compared as an object and the learner by its values. At first the stored
        // document is null, so the first real one is always expanded.
        if (document is not null && _shown.From != (document, learner))
            _shown = ((document, learner), JsonMacroExpand.PerformContentMacroExpansion(document, HomeWidgets.Macros));
        // Without a document the result is null, even if an expanded page is still stored.
        return document is null ? null : _shown.Page;
    }
}
