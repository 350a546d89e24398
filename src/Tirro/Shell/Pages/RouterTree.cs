using Orvo.UI;

namespace Tirro.Shell;

/// The addresses of the application: one router for each segment, and one that opens it for each page.
public static class RouterTree
{
    public static RouterSingleton Build(IEnumerable<PageView> pages, Action<PageView, Url> open)
    {
        SceneObject root = new("Router");
        RouterComponent top = new();
        root.Add(top);
        foreach (var page in pages.OrderBy(static page => page.Entry.Depth))
            PlaceOf(page.Entry.Route, root).Get<DelegateRouter>()?.OnDispatchUrl.AddListener(url => open(page, url));
        RouterSingleton router = new() { InternalRouter = top };
        root.Add(router);
        return router;
    }

    /// What is on the way and no page itself opens nothing.
    private static SceneObject PlaceOf(string route, SceneObject root)
    {
        var at = root;
        foreach (var segment in route.Split('/'))
        {
            if (at.Find(segment) is not { } next)
                at.Add(next = new SceneObject(segment) { new DelegateRouter() });
            at = next;
        }

        return at;
    }
}
