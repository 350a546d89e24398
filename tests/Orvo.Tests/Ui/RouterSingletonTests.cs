/*
 * Checks the static router front end: its history, links from outside, failed or slow pages and
 * external addresses. The constructor registers a router over a small tree with two working pages,
 * two whose promises the tests settle by hand, and one that can't dispatch. Opened addresses and
 * failure callbacks are recorded in fields. Bookmark lists the history with the newest address
 * first, which most tests use to set up or check the state.
 */
namespace Orvo.Tests.Ui;

public sealed class RouterSingletonTests : StageTest
{
    private readonly List<string> _opened = [];
    private int _failedLinks;
    private int _failedPages;
    /// <summary>
    /// Stay pending until a test settles them, which lets it navigate on while a page is loading.
    /// Index 0 belongs to "slow", 1 to "slower".
    /// </summary>
    private readonly Promise[] _slowPages = [new(), new()];

    /// <summary>A router whose page loads slowly.</summary>
    private sealed class SlowRouter(Func<Promise> page) : RouterComponent
    {
        public override Promise Dispatch(string uri, string file) => page();
    }

    public RouterSingletonTests()
    {
        RouterComponent root = new();
        RouterSingleton router = new()
        {
            InternalRouter = root, OnLinkFailed = { () => _failedLinks++ }, OnPageFailed = { () => _failedPages++ },
        };
        router.OnUrlOpened.AddListener(_opened.Add);
        Show(
            new SceneObject("Router") { router },
            new SceneObject("root")
            {
                root, new SceneObject("home") { new DelegateRouter() },
                new SceneObject("play") { new DelegateRouter() },
                new SceneObject("slow") { new SlowRouter(() => _slowPages[0]) },
                new SceneObject("slower") { new SlowRouter(() => _slowPages[1]) },
                new SceneObject("broken") { new RouterComponent() },
            });
    }

    [Fact]
    public void GoesBackThroughTheHistory()
    {
        Assert.Equal("/", RouterSingleton.CurrentUrl);
        Assert.True(RouterSingleton.PopUrl().IsRejected);
        RouterSingleton.PushUrl("home");
        // Stored as "play/?b=1&a=x+y": the path takes the router's spelling and the space becomes
        // a plus sign. The next push is therefore the same address and is opened again without a
        // second history entry.
        RouterSingleton.PushUrl("PLAY/?b=1&a=x y");
        RouterSingleton.PushUrl("play/?b=1&a=x+y");
        Assert.Equal(["play/?b=1&a=x+y", "home/"], RouterSingleton.Bookmark);
        Assert.Equal("x y", RouterSingleton.GetQueryFirstParameter("a"));
        RouterSingleton.PopUrl();
        // By now "home/" is the single entry left, so this opens it again; with no history at all,
        // PopUrl is rejected.
        RouterSingleton.PopUrl();
        Assert.Equal(["home/", "play/?b=1&a=x+y", "play/?b=1&a=x+y", "home/", "home/"], _opened);
        RouterSingleton.Bookmark = ["play/", "home/"];
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
        RouterSingleton.CurrentUrlParameters = [("id", "7&8")];
        // The ampersand in the value is escaped, or it would start another parameter.
        Assert.Equal(["play/?id=7%268", "home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void AFailedNavigationKeepsTheHistory()
    {
        RouterSingleton.PushUrl("home/");
        // A page that can't dispatch rejects the push, while an unknown path throws at once, as
        // two lines below. The replacement in between resolves, yet the history stays the same in
        // all three cases.
        Assert.True(RouterSingleton.PushUrl("broken/").IsRejected);
        Assert.True(RouterSingleton.ReplaceCurrentUrl("broken/", true).IsResolved);
        Assert.Throws<RouteNotFoundException>(() => { RouterSingleton.PushUrl("nowhere/x"); });
        Assert.Equal(["home/"], RouterSingleton.Bookmark);
        RouterSingleton.SetHistory(["home/", "broken/"], false);
        // The broken page is the oldest entry, so there is nothing behind it to fall back on and
        // both entries stay.
        Assert.True(RouterSingleton.PopUrl().IsRejected);
        Assert.Equal(["home/", "broken/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void ReportsAFailedPageOnce()
    {
        // Opening the slow page first changes the history.
        RouterSingleton.PushUrl("slow/");
        RouterSingleton.PushUrl("home/");
        Assert.Equal(0, _failedPages);
        RouterSingleton.PushUrl("broken/");
        Assert.Equal(1, _failedPages);
        Assert.Throws<RouteNotFoundException>(() => { RouterSingleton.PushUrl("nowhere/x"); });
        Assert.Equal(2, _failedPages);
        // A failing link is counted as a failed link and not as a failed page as well.
        RouterSingleton.HandleLink("broken/?push=true");
        Assert.Equal((2, 1), (_failedPages, _failedLinks));
        // This page was left long ago, so its late failure isn't reported.
        _slowPages[0].Reject(new TimeoutException());
        Assert.Equal(2, _failedPages);
    }

    [Fact]
    public void GoingBackSkipsPagesThatNoLongerOpen()
    {
        RouterSingleton.SetHistory(["play/", "broken/", "home/"], false);
        RouterSingleton.PopUrl();
        // Going back drops "broken/" but stays on "play/" for now; the next step back opens
        // "home/".
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
        RouterSingleton.PopUrl();
        Assert.Equal(["home/"], _opened);
    }

    /// <summary>A link can show a page that isn't in the history. The page that is there stays then.</summary>
    [Theory]
    [InlineData(false, "play/?q=x home/", "play/ home/")]
    [InlineData(false, "play/?q=x play/ home/", "play/ home/")]
    [InlineData(true, "play/ home/", "play/ home/")]
    [InlineData(true, "home/", "play/ home/")]
    public void ReturnsToTheMainPageOnce(bool isOutsideHistory, string before, string after)
    {
        // Lists are written newest first, separated by spaces. From "play/?q=x play/ home/" the
        // plain "play/" below is reused, and from "home/" alone it is added, so it appears once in
        // either case.
        RouterSingleton.Bookmark = before.Split(' ');
        if (isOutsideHistory)
            RouterSingleton.Route("play/?q=y");
        RouterSingleton.ReturnTo("play/");
        Assert.Equal(after.Split(' '), RouterSingleton.Bookmark);
        Assert.Equal("play/", _opened[^1]);
    }

    /// <summary>
    /// The two rows reject the slow pages in either order, and the result must be the same.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 0)]
    public void ALateFailureIsRemovedFromTheHistory(int first, int second)
    {
        RouterSingleton.PushUrl("home/");
        var late = RouterSingleton.PushUrl("slow/");
        // Changes the address of the loading entry, so its later removal can't depend on finding
        // the address that was pushed.
        RouterSingleton.ReplaceCurrentUrl("slow/?spelling=other", route: false);
        RouterSingleton.PushUrl("slower/");
        RouterSingleton.PushUrl("play/");
        _slowPages[first].Reject(new TimeoutException());
        _slowPages[second].Reject(new TimeoutException());
        Assert.True(late.IsRejected);
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void TwoFailedLinksKeepTheCurrentPage()
    {
        RouterSingleton.SetHistory(["play/", "home/"], false);
        RouterSingleton.PushUrl("slow/");
        RouterSingleton.ReplaceCurrentUrl("slower/", route: true);
        // Push and replacement share one history entry. It may be removed just once; a second
        // removal would take "play/" with it.
        Array.ForEach(_slowPages, static page => page.Reject(new TimeoutException()));
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void ReportsAReplacedAddressAfterADelay()
    {
        RouterSingleton.SetHistory(["home/"], false);
        RouterSingleton.ReplaceCurrentUrl("play/?page=1", false);
        // Replaces the address again before the delay is over, so just page=2 is reported and
        // page=1 is never seen.
        RouterSingleton.ReplaceCurrentUrl("play/?page=2", false);
        Assert.Empty(_opened);
        Host.Step(60);
        Assert.Equal(["play/?page=2"], _opened);
    }

    [Fact]
    public void ParametersOfALinkSelectHowItOpens()
    {
        RouterSingleton.HandleLink("play/?push=true&displayLoader=true");
        RouterSingleton.HandleLink("home/?x=1");
        Assert.Equal(0, _failedLinks);
        RouterSingleton.HandleLink("nowhere/x?push=true");
        Assert.Equal(1, _failedLinks);
        // Only the link with push=true enters the history. Links gain type=deeplink, and their
        // parameters are sorted by name.
        Assert.Equal(["play/?displayLoader=true&push=true&type=deeplink"], RouterSingleton.Bookmark);
        Assert.Equal(["play/?displayLoader=true&push=true&type=deeplink", "home/?type=deeplink&x=1"], _opened);
    }

    /// <summary>
    /// Parameter order, push, displayLoader and type don't make a different page. If they did,
    /// going back would land on the same page instead of "home/".
    /// </summary>
    [Theory]
    [InlineData("play/?a=1&b=2", "play/?b=2&a=1&push=true")]
    [InlineData("play/?a=1&b=2", "play/?a=1&b=2")]
    [InlineData("play/?push=true&type=deeplink", "play/?displayLoader=true&push=true")]
    public void ALinkToTheOpenPageAddsNoStepBack(string url, string link)
    {
        RouterSingleton.Bookmark = [url, "home/"];
        RouterSingleton.HandleLink(link);
        RouterSingleton.GoBack();
        Assert.Equal("home/", _opened[^1]);
    }

    [Fact]
    public void OpensExternalAddressesOnlyIfAllowed()
    {
        Assert.Throws<RouteNotFoundException>(() => { RouterSingleton.PushUrl("https://example.org/"); });
        Assert.True(RouterSingleton.PushUrl("https://example.org/", allowExternal: true).IsResolved);
        // Permission for external addresses doesn't extend to every scheme: a file address throws
        // even with it.
        Assert.Throws<RouteNotFoundException>(() => { RouterSingleton.PushUrl("file:///x", allowExternal: true); });
        Assert.Equal(["https://example.org/"], Host.OpenedUrls);
        Assert.Empty(_opened);
    }
}
