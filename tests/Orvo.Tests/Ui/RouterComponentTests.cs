/*
 * Checks how a tree of routers resolves an address, segment by segment, down to the router that
 * dispatches the rest. CreateRouter wires each router to a shared event log and nests its
 * children, ShowTree adds a root, and Navigate returns the log of one pass. Tests compare these
 * logs, so the order of notifications matters as much as their content.
 */
namespace Orvo.Tests.Ui;

public sealed class RouterComponentTests : StageTest
{
    private readonly List<string> _events = [];

    private SceneObject CreateRouter(string name, RouterComponent router, params IEnumerable<SceneObject> children)
    {
        router.NavigatedTo.AddListener(() => _events.Add($"to {name}"));
        router.NavigatedFrom.AddListener(() => _events.Add($"from {name}"));
        // Delegate routers also log the file they are given, the part of the address left after
        // their own segment.
        if (router is DelegateRouter pages)
            pages.OnDispatch.AddListener(file => _events.Add($"{name}: {file}"));
        var place = new SceneObject(name) { router };
        foreach (var child in children)
            place.Add(child);
        return place;
    }

    private RouterComponent ShowTree(params IEnumerable<SceneObject> children)
    {
        RouterComponent root = new();
        Show(CreateRouter("root", root, children));
        return root;
    }

    private string[] Navigate(RouterComponent root, string url)
    {
        _events.Clear();
        var pass = root.Route(url, url);
        // Puts the error message last, after the events that came before the failure. The error is
        // read at once, so it must be set by the time Route returns.
        return [.. _events, .. pass.Error is { } error ? [error.Message] : Array.Empty<string>()];
    }

    [Fact]
    public void NotifiesOnlyTheRoutersThatChange()
    {
        var root = ShowTree(
            CreateRouter("a", new(), CreateRouter("B", new DelegateRouter()), CreateRouter("c", new DelegateRouter())));
        // Segments match without regard to case, and the leading slash is ignored.
        Assert.Equal(["to root", "to a", "to B", "B: x?q=1"], Navigate(root, "/A/b/x?q=1"));
        Assert.Equal(["B: "], Navigate(root, "a/b/"));
        // Just "B" is left and "c" entered, because root and "a" are on both paths.
        Assert.Equal(["from B", "to c", "c: y"], Navigate(root, "a/c/y"));
        Assert.Equal(["z not found file traversing a/z/y"], Navigate(root, "a/z/y"));
        // Without a closing slash "c" is a file of "a" and not a router, so the pass leaves "c"
        // and then fails. That "c" was left here shows that the failed "z" pass had kept it
        // current.
        Assert.Equal(["from c", "'c' not found in 'a/c'"], Navigate(root, "a/c"));
    }

    [Fact]
    public void CanonicalizesAddresses()
    {
        var root = ShowTree(CreateRouter("home", new DelegateRouter()), CreateRouter("play", new(), CreateRouter("list", new DelegateRouter())));
        // A last segment gains a slash if it matches a router's name exactly: "home" does, "Home"
        // stays a file. Segments before a slash take the router's spelling, and one of two leading
        // slashes is dropped.
        Assert.Equal(
            ["home/", "Home", "/home/", "play/list/", "play/other", ""],
            new[] { "home", "Home", "//HOME/", "PLAY/list", "play/other", "" }.Select(root.Canonicalize));
        var error = Assert.Throws<RouteNotFoundException>(() => root.Canonicalize("play/nowhere/x"));
        Assert.Equal("nowhere not found file traversing nowhere/x", error.Message);
    }

    [Fact]
    public void PassesUnknownSegmentsToTheFallback()
    {
        DelegateRouter fallback = new();
        RouterComponent root = new() { FallbackRouterChain = fallback };
        Show(CreateRouter("root", root), CreateRouter("rest", fallback));
        Assert.Equal(["to root", "to rest", "rest: y"], Navigate(root, "x/y"));
        // No router is named "x", so there is no spelling to adopt and "X" stays.
        Assert.Equal("x/y", root.Canonicalize("X/y"));
    }

    [Fact]
    public void ARouterCanRedirectToAnother()
    {
        DelegateRouter old = new();
        var root = ShowTree(CreateRouter("old", old), CreateRouter("new", new DelegateRouter()));
        // Redirects while "old" is still dispatching. The next pass to "new/" logs no change of
        // routers, so the redirect's target is what remains current.
        old.OnDispatch.AddListener(_ => root.BeginRoute("new/", null));
        Assert.Equal(["to root", "to old", "old: ", "from old", "to new", "new: "], Navigate(root, "old/"));
        Assert.Equal(["new: "], Navigate(root, "new/"));
    }

    [Fact]
    public void AFailingListenerFailsTheNavigation()
    {
        DelegateRouter page = new();
        var root = ShowTree(CreateRouter("page", page));
        page.OnDispatch.AddListener(static _ => throw new FormatException("broken"));
        // The listener's exception arrives as the error of the pass, after the routers were told
        // that they were entered.
        Assert.Equal(["to root", "to page", "page: ", "broken"], Navigate(root, "page/"));
    }
}
