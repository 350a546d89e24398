namespace Orvo.UI;

public sealed class RouteNotFoundException(string message) : Exception(message);

/// <summary>A segment of URLs, and the router that handles it.</summary>
public sealed record Route(string Id, RouterComponent? Router);

/// <summary>A router whose child objects handle the next segment of a URL: the child "play" handles "play/list".
/// Subclasses handle URLs that end here.</summary>
public class RouterComponent : LifecycleBehaviour, IRouter
{
    /// <summary>The routers that the current navigation has passed. Each navigation has its own list, since another may
    /// begin while one waits.</summary>
    private static readonly AsyncLocal<List<RouterComponent>?> CurrentRoute = new();

    private IReadOnlyList<Route>? _routes;

    /// <summary>Identifies the current location. Each navigation to a page replaces this object; a URL that only
    /// triggers an action doesn't.</summary>
    internal static object CurrentLocation => Stage.GetState<State>().Route;

    /// <summary>Whether a page has been opened yet.</summary>
    internal static bool HasLocation => Stage.GetState<State>().Route.Count > 0;

    /// <summary>Handles the segments for which there is no child.</summary>
    public RouterComponent? FallbackRouterChain { get; init; }

    public SceneEvent NavigatedTo { get; } = new();

    public SceneEvent NavigatedFrom { get; } = new();

    /// <summary>The child routers, listed on first use.</summary>
    public IReadOnlyList<Route> Routes
    {
        get => _routes ??= [.. FindChildRoutes()];
        init => _routes = value;
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // Lists the child routers, if none were set.
        _ = Routes;
    }

    /// <summary>Starts a new navigation, even if another is in progress.</summary>
    public virtual Promise BeginRoute(string uri, string? path)
    {
        var outer = CurrentRoute.Value;
        CurrentRoute.Value = [];
        try
        {
            return Promise.Resolved().Then(() => Route(uri, path));
        }
        finally
        {
            CurrentRoute.Value = outer;
        }
    }

    /// <summary>Handles the rest of a URL, or passes it to the child for its first segment.</summary>
    public virtual Promise Route(string uri, string? path)
    {
        if (CurrentRoute.Value is null)
            return BeginRoute(uri, path);
        var rest = path ?? uri;
        if (rest.StartsWith('/'))
            return Route(uri, rest[1..]);
        DidRouteTo();
        var end = rest.IndexOf('/');
        if (end < 0)
        {
            OnWillDispatch();
            return Dispatch(uri, rest);
        }

        var segment = rest[..end].ToLowerInvariant();
        return FindSubRoute(segment) is { } next
            ? next.Route(uri, rest[(end + 1)..])
            : Promise.Rejected(CreateNotFoundError(segment, uri));
    }

    public virtual string Canonicalize(string uri)
    {
        if (uri.StartsWith('/'))
            return "/" + Canonicalize(uri.TrimStart('/'));
        var end = uri.IndexOf('/');
        if (end < 0)
            return uri.Length == 0 || FindSubRoute(uri) is null ? uri : uri + "/";
        var segment = uri[..end].ToLowerInvariant();
        var next = FindSubRoute(segment) ?? throw CreateNotFoundError(segment, uri);
        return $"{segment}/{next.Canonicalize(uri[(end + 1)..])}";
    }

    /// <summary>Handles the last segment.</summary>
    /// <param name="uri">The whole URL, for messages.</param>
    /// <param name="file">The last segment with its query.</param>
    public virtual Promise Dispatch(string uri, string file) =>
        Promise.Rejected(new KeyNotFoundException($"'{file}' not found in '{uri}'"));

    /// <summary>Adds this router to those that the current navigation has passed.</summary>
    public virtual void DidRouteTo()
    {
        if (CurrentRoute.Value is { } route && !route.Contains(this))
            route.Add(this);
    }

    /// <summary>Called before the last segment is handled. Notifies the routers that are left, then those that are
    /// entered, both from the outermost to the innermost.</summary>
    public void OnWillDispatch()
    {
        if (CurrentRoute.Value is not { } route)
            return;
        var state = Stage.GetState<State>();
        var previousRoute = state.Route;
        var newRoute = route.ToArray();
        state.Route = newRoute;
        var sharedCount = previousRoute.Zip(newRoute).TakeWhile(static pair => pair.First == pair.Second).Count();
        foreach (var router in previousRoute.Skip(sharedCount))
            router.OnNavigateFrom();
        foreach (var router in newRoute.Skip(sharedCount))
            router.OnNavigateTo();
    }

    public void OnNavigateTo() => NavigatedTo.Raise();

    public void OnNavigateFrom() => NavigatedFrom.Raise();

    public RouterComponent? FindSubRoute(string segment) =>
        Routes.FirstOrDefault(route => route.Router is not null && route.Id.ToLowerInvariant() == segment)?.Router
        ?? FallbackRouterChain;

    private static RouteNotFoundException CreateNotFoundError(string segment, string uri) =>
        new($"{segment} not found file traversing {uri}");

    private IEnumerable<Route> FindChildRoutes()
    {
        foreach (var child in Object.Children)
        {
            if (child.Get<RouterComponent>() is { } router)
                yield return new(child.Name.ToLowerInvariant(), router);
        }
    }

    private sealed class State
    {
        /// <summary>The routers from the root to the current page.</summary>
        public IReadOnlyList<RouterComponent> Route { get; set; } = [];
    }
}
