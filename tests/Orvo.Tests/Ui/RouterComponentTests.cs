using Orvo.UI;

namespace Orvo.Tests.Ui;

public sealed class RouterComponentTests : StageTest
{
    private readonly List<string> _heard = [];

    private SceneObject Place(string name, RouterComponent router, params IEnumerable<SceneObject> children)
    {
        router.NavigatedTo.AddListener(() => _heard.Add($"to {name}"));
        router.NavigatedFrom.AddListener(() => _heard.Add($"from {name}"));
        if (router is DelegateRouter pages)
            pages.OnDispatch.AddListener(file => _heard.Add($"{name}: {file}"));
        var place = new SceneObject(name) { router };
        foreach (var child in children)
            place.Add(child);
        return place;
    }

    private RouterComponent Tree(params IEnumerable<SceneObject> children)
    {
        RouterComponent root = new();
        Show(Place("root", root, children));
        return root;
    }

    private string[] Go(RouterComponent root, string url)
    {
        _heard.Clear();
        var pass = root.Route(url, url);
        return [.. _heard, .. pass.Error is { } error ? [error.Message] : Array.Empty<string>()];
    }

    [Fact]
    public void OnlyWhatChangesOnTheWayIsToldOfIt()
    {
        var root = Tree(Place("a", new(), Place("B", new DelegateRouter()), Place("c", new DelegateRouter())));
        Assert.Equal(["to root", "to a", "to B", "B: x?q=1"], Go(root, "/A/b/x?q=1"));
        Assert.Equal(["B: "], Go(root, "a/b/"));
        Assert.Equal(["from B", "to c", "c: y"], Go(root, "a/c/y"));
        Assert.Equal(["z not found file traversing a/z/y"], Go(root, "a/z/y"));
        Assert.Equal(["from c", "'c' not found in 'a/c'"], Go(root, "a/c"));
    }

    [Fact]
    public void AnAddressHasOneSpelling()
    {
        var root = Tree(Place("home", new DelegateRouter()), Place("play", new(), Place("list", new DelegateRouter())));
        Assert.Equal(
            ["home/", "Home", "/home/", "play/list/", "play/other", ""],
            new[] { "home", "Home", "//HOME/", "PLAY/list", "play/other", "" }.Select(root.Canonicalize));
        var error = Assert.Throws<RouteNotFoundException>(() => root.Canonicalize("play/nowhere/x"));
        Assert.Equal("nowhere not found file traversing nowhere/x", error.Message);
    }

    [Fact]
    public void TheFallbackGetsWhatFollowsTheUnknownSegment()
    {
        DelegateRouter fallback = new();
        RouterComponent root = new() { FallbackRouterChain = fallback };
        Show(Place("root", root), Place("rest", fallback));
        Assert.Equal(["to root", "to rest", "rest: y"], Go(root, "x/y"));
        Assert.Equal("x/y", root.Canonicalize("X/y"));
    }

    [Fact]
    public void APlaceThatOpensAnotherLeavesTheChainOfTheOther()
    {
        DelegateRouter old = new();
        var root = Tree(Place("old", old), Place("new", new DelegateRouter()));
        old.OnDispatch.AddListener(_ => root.BeginRoute("new/", null));
        Assert.Equal(["to root", "to old", "old: ", "from old", "to new", "new: "], Go(root, "old/"));
        Assert.Equal(["new: "], Go(root, "new/"));
    }

    [Fact]
    public void AListenerThatFailsFailsTheNavigation()
    {
        DelegateRouter page = new();
        var root = Tree(Place("page", page));
        page.OnDispatch.AddListener(static _ => throw new FormatException("broken"));
        Assert.Equal(["to root", "to page", "page: ", "broken"], Go(root, "page/"));
    }
}
