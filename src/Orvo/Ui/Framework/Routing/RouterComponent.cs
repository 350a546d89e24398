namespace Orvo.UI;

public sealed class RouteNotFoundException(string message) : Exception(message);

/// <summary>The router that stands behind a segment.</summary>
public sealed record Route(string Id, RouterComponent? Router);

/// <summary>A router whose children are the next segments, each named as its object. It passes on what it can; what
/// ends here is for subclasses to act on.</summary>
public class RouterComponent : LifecycleBehaviour, IRouter
{
    /// <summary>Each pass has its own chain, also where it waits on its way and another begins meanwhile.</summary>
    private static readonly AsyncLocal<List<RouterComponent>?> CurrentRoute = new();

    private IReadOnlyList<Route>? _routes;

    /// <summary>Another object each time that a pass has reached a place, and not only done something on the
    /// way.</summary>
    internal static object CurrentLocation => Stage.GetState<State>().Route;

    /// <summary>False until the first page.</summary>
    internal static bool HasLocation => Stage.GetState<State>().Route.Count > 0;

    /// <summary>Takes every segment that no child has.</summary>
    public RouterComponent? FallbackRouterChain { get; init; }

    public SceneEvent NavigatedTo { get; } = new();

    public SceneEvent NavigatedFrom { get; } = new();

    /// <summary>The direct children, as they were when first asked for.</summary>
    public IReadOnlyList<Route> Routes
    {
        get => _routes ??= [.. ChildRoutes()];
        init => _routes = value;
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        _ = Routes;
    }

    /// <summary>Starts a pass of its own, whatever else is on its way.</summary>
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
            : Promise.Rejected(NotFound(segment, uri));
    }

    public virtual string Canonicalize(string uri)
    {
        if (uri.StartsWith('/'))
            return "/" + Canonicalize(uri.TrimStart('/'));
        var end = uri.IndexOf('/');
        if (end < 0)
            return uri.Length == 0 || FindSubRoute(uri) is null ? uri : uri + "/";
        var segment = uri[..end].ToLowerInvariant();
        var next = FindSubRoute(segment) ?? throw NotFound(segment, uri);
        return $"{segment}/{next.Canonicalize(uri[(end + 1)..])}";
    }

    public virtual Promise Dispatch(string uri, string file) =>
        Promise.Rejected(new KeyNotFoundException($"'{file}' not found in '{uri}'"));

    public virtual void DidRouteTo()
    {
        if (CurrentRoute.Value is { } route && !route.Contains(this))
            route.Add(this);
    }

    /// <summary>Tells the routers that were left, then those that were entered, each from the outermost on.</summary>
    public void OnWillDispatch()
    {
        if (CurrentRoute.Value is not { } route)
            return;
        var latest = Stage.GetState<State>();
        var (left, entered) = (latest.Route, route.ToArray());
        latest.Route = entered;
        var shared = left.Zip(entered).TakeWhile(static pair => pair.First == pair.Second).Count();
        foreach (var router in left.Skip(shared))
            router.OnNavigateFrom();
        foreach (var router in entered.Skip(shared))
            router.OnNavigateTo();
    }

    public void OnNavigateTo() => NavigatedTo.Raise();

    public void OnNavigateFrom() => NavigatedFrom.Raise();

    public RouterComponent? FindSubRoute(string segment) =>
        Routes.FirstOrDefault(route => route.Router is not null && route.Id.ToLowerInvariant() == segment)?.Router
        ?? FallbackRouterChain;

    private static RouteNotFoundException NotFound(string segment, string uri) =>
        new($"{segment} not found file traversing {uri}");

    private IEnumerable<Route> ChildRoutes()
    {
        foreach (var child in Object.Children)
        {
            if (child.Get<RouterComponent>() is { } router)
                yield return new(child.Name.ToLowerInvariant(), router);
        }
    }

    private sealed class State
    {
        public IReadOnlyList<RouterComponent> Route { get; set; } = [];
    }
}
