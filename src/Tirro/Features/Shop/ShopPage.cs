/*
 * Shows a store document as a list of cards, either all products, a search or one product.
 * `Opened` translates the page's URL into a document path, records it in `_requestedUrl` and
 * starts the loader. Content and requested URL then pass together through `KeepUnlessChanged` to
 * the card browser. While the page is enabled, a routine reloads the document at pauses that
 * depend on success or failure. Typing doesn't load anything directly: after a delay it replaces
 * the router's URL.
 */
using System.Web;
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Tirro.Shopify;

/// <summary>A page of the shop, which refreshes regularly while it is open.</summary>
internal sealed class ShopPage
    : LifecycleBehaviour, IContentView, IContentRenderingContext, IGalleryContext, IPageOpened,
    IBackHandler
{
    public const string PageUrl = "shop";

    private const float CardWidth = 180;
    private const float Gap = 12;
    private const float SearchDelaySeconds = 0.4f;

    private readonly MutableObservable<IContentData> _content = new(new BrowserPageData());

    /// <summary>The URL of the requested page. The content still belongs to the previous page until the new one has
    /// loaded.</summary>
    private readonly Observable<string> _requestedUrl = new("");

    private readonly ContentLoaderMixin _loader = new();
    private readonly ContentBrowserMixin _browser;
    private readonly string _documentPath;
    private readonly SceneObject _list;
    private readonly SceneObject _searchBar;
    private readonly SceneObject _searchButton;
    private readonly TextField _searchField;
    /// <summary>
    /// Holds how far the pauses have grown, so it is replaced after a success to start again from
    /// the shortest.
    /// </summary>
    private Backoff _refreshPauses = CreateRefreshPauses();

    /// <summary>The pause before the next refresh.</summary>
    private TimeSpan _nextPause;
    /// <summary>
    /// The search that waits for the typing to stop. Each change of the text stops it before
    /// another may start.
    /// </summary>
    private Routine? _pendingSearch;
    /// <summary>
    /// The content last passed on to the browser, or null before the first. It outlives a change of
    /// page, and is compared by its JSON text.
    /// </summary>
    private JsonNode? _shownContent;

    private ShopPage(IAssetProvider assets, string document)
    {
        Assets = assets;
        _documentPath = document;
        _list = CardList.Build(
            Templates, Anchored.Inside(0, PageFrame.TitleHeight, 0, 0), out _browser, Gap, CardWidth,
            LoadingPlaceholder.Build("bag", "The shop can't be reached right now"));
        var field = Fields.Search("What are you looking for?", OnTyped, Anchored.Top(Fields.Height, 6, 56));
        _searchField = field.Get<TextField>()
            ?? throw new InvalidOperationException("The search bar has no text field.");
        // The bar starts hidden and the button visible; `ShowSearch` keeps exactly one of them
        // active.
        _searchBar = new("Search", active: false) { RectNode.Fill(), field, BuildCornerButton("close", EndSearch) };
        _searchButton = BuildCornerButton("search", BeginSearch);

        static SceneObject BuildCornerButton(string icon, Action clicked) =>
            Buttons.Icon(icon, clicked, Anchored.TopRight(8, 8, Buttons.IconSize, Buttons.IconSize), "text-primary");
    }

    public IMutableObservable<IContentData> ContentModel => _content;

    public IAssetProvider Assets { get; }

    public bool Animated { get; set; }

    /// <summary>
    /// Returns to 0 when another document is opened, but a reload of the same one leaves it alone.
    /// </summary>
    public int ShownPictureIndex { get; set; }

    private static ContentItemTemplate[] Templates =>
    [
        new("shop_gallery", ShopifyImageBrowserRenderer.Build, ShopifyImageBrowserRenderer.Height),
        new("shop_product", ShopifyProductRenderer.Build, IsColumnItem: true),
        new("shop_whole_product", ShopifyProductRenderer.BuildDetails),
        new("shop_button", ShopButtonRenderer.Build, ShopButtonRenderer.Height),
        new("shop_buy", ShopButtonRenderer.BuildPrimary, ShopButtonRenderer.Height),
        new("empty_search", EmptySearchRenderer.Build, EmptySearchRenderer.Height),
        new("paragraph", ParagraphRenderer.Build), new("text", ContentTextRenderer.Build),
    ];

    /// <summary>Builds the page of all products, or of a search.</summary>
    public static SceneObject BuildProductList(IAssetProvider assets)
    {
        ShopPage page = new(assets, "shop/products.json");
        return page.Build(page._searchBar, page._searchButton);
    }

    public static SceneObject BuildProduct(IAssetProvider assets) => new ShopPage(assets, "shop/product.json").Build();

    public void Opened(Url url)
    {
        var searchText = url.GetQueryFirstParameter("search") ?? "";
        // A search takes precedence over the page's own document. For example, the parameter
        // search=red leads to "shop/search.json?search=red", while a product page without it keeps
        // "shop/product.json" and its own parameters.
        var page = Url.Parse(searchText.Length > 0 ? "shop/search.json" : _documentPath);
        foreach (var (name, value) in url.GetQueryParameters())
            page.AddQueryParameter(name ?? "", value);
        _searchField.Text = searchText;
        // The focus counts too, so that the bar doesn't close under someone who has just deleted
        // the whole text.
        ShowSearch(searchText.Length > 0 || _searchField.IsFocused);
        // The document is already shown, so it is only refreshed: no loading state appears and the
        // gallery keeps its picture.
        if (_content.Value.Url == page.ToString())
        {
            _loader.Reload();
            return;
        }

        ShownPictureIndex = 0;
        // This must change before the load starts, so that the previous page's content no longer
        // matches and is dropped.
        _requestedUrl.Value = page.ToString();
        _browser.ShowLoading();
        _loader.Load(page);
    }

    /// <summary>Ends the search, if there is one.</summary>
    public bool StepBack()
    {
        if (!_searchBar.Active)
            return false;
        EndSearch();
        return true;
    }

    protected override void StartStep() => _browser.Connect(_content.ZipWith(_requestedUrl, KeepUnlessChanged), this);

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_loader.OnContentFetched, _ =>
        {
            _refreshPauses = CreateRefreshPauses();
            _nextPause = _refreshPauses.NextPause();
        });
        // A failure takes the next pause from the same `Backoff`, so repeated failures lengthen it
        // up to the limit.
        SubscribeUntilDisable(_loader.OnFetchFailed, () => _nextPause = _refreshPauses.NextPause());
        StartRoutine(RefreshRegularly());
    }

    /// <summary>Creates the pauses before each refresh: 20 seconds, and up to 10 minutes while the shop can't be
    /// reached.</summary>
    private static Backoff CreateRefreshPauses() => new(20, 600);

    /// <summary>
    /// The product page passes no title bar parts. Its search bar and button still exist, since the
    /// constructor creates them and `Opened` sets them, but they aren't in its scene.
    /// </summary>
    private SceneObject Build(params SceneObject[] titleBarParts) => new("Shop")
    {
        RectNode.Fill(), this, _loader, PageFrame.Background(),
        PageFrame.TitleBar("Shop", RouterSingleton.GoBack).With(new MatchListWidth()).With(titleBarParts), _list,
    };

    private IEnumerator<Wait> RefreshRegularly()
    {
        // The first reload comes after a pause, not at once. A pause's length is read as it
        // begins, so a result that arrives meanwhile affects the following one.
        for (_nextPause = _refreshPauses.NextPause(); ; _loader.Reload())
            yield return Wait.Seconds((float)_nextPause.TotalSeconds);
    }

    /// <summary>Keeps the last content if the new one is equal, so that the cards aren't rebuilt at each refresh. Drops
    /// content that belongs to another URL.</summary>
    private IContentData KeepUnlessChanged(IContentData page, string requestedUrl)
    {
        // Missing content fails this comparison as well, and the browser then gets a page without
        // content.
        if (page.Content?["fetched_from"].AsText != requestedUrl)
            return new BrowserPageData(null, page.Url);
        if (page.Content?.ToJson() != _shownContent?.ToJson())
            _shownContent = page.Content;
        return new BrowserPageData(_shownContent, page.Url);
    }

    private void ShowSearch(bool shown)
    {
        _searchBar.Active = shown;
        _searchButton.Active = !shown;
    }

    private void BeginSearch()
    {
        // The field lies inside the bar, so the bar has to be active before the field is
        // activated.
        ShowSearch(true);
        _searchField.Activate();
    }

    private void EndSearch()
    {
        _searchField.Text = "";
        ShowSearch(false);
    }

    /// <summary>Searches after a pause in typing.</summary>
    private void OnTyped(string searchText)
    {
        // Stopping comes before the comparison. If the URL has "red" and someone types "redo" and
        // goes back to "red" within 0.4 seconds, the search for "redo" is cancelled and no other
        // starts.
        _pendingSearch?.Stop();
        if (ActiveAndEnabled && searchText != (RouterSingleton.GetQueryFirstParameter("search") ?? ""))
            _pendingSearch = StartRoutine(SearchLater(searchText));
    }

    private static IEnumerator<Wait> SearchLater(string searchText)
    {
        yield return Wait.Seconds(SearchDelaySeconds);
        // "red hat" becomes "shop/?search=red+hat". An empty text gives "shop/" without the
        // parameter, which leads back to all products.
        RouterSingleton.ReplaceCurrentUrl(
            $"{PageUrl}/{(searchText.Length > 0 ? "?search=" + HttpUtility.UrlEncode(searchText) : "")}", route: true);
    }
}
