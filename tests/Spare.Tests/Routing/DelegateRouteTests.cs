using Orvo.UI;

namespace Spare.Tests;

public sealed class DelegateRouteTests : StageTest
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
    public void LeavesChooseByTheRestOfTheAddress()
    {
        MultiDelegateRouter songs = new() { Dispatchers = [new(@"^\d+$"), new("^[a-z]+$")] };
        songs.Dispatchers[0].OnDispatch.AddListener(file => _heard.Add($"number {file}"));
        songs.Dispatchers[1].OnDispatchUrl.AddListener(url => _heard.Add($"word {url.Path}"));
        EngineEventRouter menu = new() { EventRoutes = [new("settings")], WildcardRoute = new() };
        menu.EventRoutes[0].OnRoute.AddListener(() => _heard.Add("settings"));
        menu.WildcardRoute.AddListener(file => _heard.Add($"other {file}"));
        EventRouter all = new();
        all.OnRouteString.AddListener(rest => _heard.Add($"all {rest}"));
        var root = Tree(
            Place("video", new RoutableVideoView()), new SceneObject("songs") { songs },
            new SceneObject("menu") { menu },
            new SceneObject("bare") { new EngineEventRouter() }, Place("all", all));
        Go(root, "menu/x");
        Assert.Equal(["number 42"], Go(root, "songs/42"));
        Assert.Equal(["word abc"], Go(root, "songs/abc"));
        Assert.Equal(["No matching delegate for songs/-"], Go(root, "songs/-"));
        Assert.Equal(["settings"], Go(root, "menu/Settings"));
        Assert.Equal(["other settings?x=1"], Go(root, "menu/settings?x=1"));
        Assert.Equal(["bare/x"], Go(root, "bare/x"));
        Assert.Equal(["video: files/1?t=2"], Go(root, "video///files/1?t=2"));
        Assert.Equal(["all /a/b?c"], Go(root, "all//a/b?c"));
    }
}
