/*
 * Checks how a tree of routers passes an address down and which event the addressed router raises.
 * The first segment picks a child of the root by the name of its scene object, and that child
 * receives the rest. Listeners write each call to a shared list, which Navigate clears before each
 * pass and returns together with the error of the pass, if any.
 */
namespace Spare.Tests;

public sealed class DelegateRouteTests : StageTest
{
    private readonly List<string> _events = [];

    private SceneObject CreateRouter(string name, RouterComponent router, params IEnumerable<SceneObject> children)
    {
        // The expected lists contain no "to" or "from" entry, so a call of either event in an
        // asserted pass shows up as a failure.
        router.NavigatedTo.AddListener(() => _events.Add($"to {name}"));
        router.NavigatedFrom.AddListener(() => _events.Add($"from {name}"));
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
        // The error message goes last, so a failed pass is compared in the same way as a
        // successful one.
        return [.. _events, .. pass.Error is { } error ? [error.Message] : Array.Empty<string>()];
    }

    [Fact]
    public void RoutersDispatchByTheRestOfTheAddress()
    {
        // The patterns are tested against the rest of the address: "42" fits the first, "abc" the
        // second and "-" neither, which ends in an error naming the full address.
        MultiDelegateRouter songs = new() { Dispatchers = [new(@"^\d+$"), new("^[a-z]+$")] };
        songs.Dispatchers[0].OnDispatch.AddListener(file => _events.Add($"number {file}"));
        songs.Dispatchers[1].OnDispatchUrl.AddListener(url => _events.Add($"word {url.Path}"));
        EngineEventRouter menu = new() { EventRoutes = [new("settings")], WildcardRoute = new() };
        menu.EventRoutes[0].OnRoute.AddListener(() => _events.Add("settings"));
        menu.WildcardRoute.AddListener(file => _events.Add($"other {file}"));
        EventRouter all = new();
        all.OnRouteString.AddListener(rest => _events.Add($"all {rest}"));
        var root = ShowTree(
            CreateRouter("video", new RoutableVideoView()), new SceneObject("songs") { songs },
            new SceneObject("menu") { menu },
            new SceneObject("bare") { new EngineEventRouter() }, CreateRouter("all", all));
        Navigate(root, "menu/x");
        Assert.Equal(["number 42"], Navigate(root, "songs/42"));
        Assert.Equal(["word abc"], Navigate(root, "songs/abc"));
        Assert.Equal(["No matching delegate for songs/-"], Navigate(root, "songs/-"));
        // Route names ignore case, but the query belongs to the compared text, so "settings?x=1"
        // falls through to the wildcard.
        Assert.Equal(["settings"], Navigate(root, "menu/Settings"));
        Assert.Equal(["other settings?x=1"], Navigate(root, "menu/settings?x=1"));
        Assert.Equal(["bare/x"], Navigate(root, "bare/x"));
        // This router drops the additional slashes before the file, whereas the EventRouter below
        // loses only the separator and keeps the second slash.
        Assert.Equal(["video: files/1?t=2"], Navigate(root, "video///files/1?t=2"));
        Assert.Equal(["all /a/b?c"], Navigate(root, "all//a/b?c"));
    }
}
