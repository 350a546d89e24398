using Tirro.Model;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>A router and its path in the tree: "practice/chord" is the router "chord" below "practice".</summary>
public sealed record RouteEntry(string Route, Func<RouterComponent> Make);

/// <summary>Builds the tree of routers, one for each segment of a URL. Segments without an entry open
/// nothing.</summary>
internal static class RouterTree
{
    /// <param name="routes">The entries of all features.</param>
    /// <param name="aliases">Further URLs, with the routes that they open.</param>
    public static RouterSingleton Build(
        IEnumerable<RouteEntry> routes, IReadOnlyDictionary<string, string>? aliases = null)
    {
        RootRouter root = new(aliases ?? new Dictionary<string, string>());
        SceneObject tree = new("Router") { root };
        foreach (var entry in routes.OrderBy(static entry => entry.Route.Count(static letter => letter == '/')))
            Add(entry, tree);
        RouterAnalytics analytics = new() { IsActivity = static url => ActivityUrl.Parse(url).IsActivity };
        RouterSingleton router = new()
        {
            InternalRouter = root, OnUrlOpened = { analytics.OnNavigateToUrl },
            OnLinkFailed = { ErrorToasts.ShowInvalidLink }, OnPageFailed = { ErrorToasts.ShowUnavailablePage },
        };
        tree.Add(analytics);
        tree.Add(router);
        return router;
    }

    private static void Add(RouteEntry entry, SceneObject tree)
    {
        var segments = entry.Route.Split('/');
        foreach (var segment in segments.SkipLast(1))
        {
            if (tree.Find(segment) is not { } next)
            {
                next = new SceneObject(segment) { new RouterComponent() };
                tree.Add(next);
            }

            tree = next;
        }

        Contract.Precondition(tree.Find(segments[^1]) is null, $"Two features have the route \"{entry.Route}\".");
        tree.Add(new SceneObject(segments[^1]) { entry.Make() });
    }

    /// <summary>Resolves aliases, and tolerates links that lack the last slash, or have one too many.</summary>
    private sealed class RootRouter(IReadOnlyDictionary<string, string> aliases) : RouterComponent
    {
        public override string Canonicalize(string uri)
        {
            if (aliases.TryGetValue(uri.Trim('/'), out var name))
                return name + "/";
            try
            {
                return base.Canonicalize(uri);
            }
            catch (RouteNotFoundException) when (uri.TrimEnd('/') is var page && page != uri && page.Contains('/'))
            {
                return base.Canonicalize(page);
            }
        }

        public override Promise Route(string uri, string? path)
        {
            var rest = path ?? uri;
            var restPath = rest.Split('?')[0];
            return base.Route(uri, Canonicalize(restPath) + rest[restPath.Length..]);
        }
    }
}
