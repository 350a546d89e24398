using Modules.Deeplinks;

namespace Orvo.UI;

/// <summary>Opens addresses, and keeps the history, which also outlives scenes.</summary>
public sealed partial class RouterSingleton : SingletonPromiseBehaviour<RouterSingleton>
{
    /// <summary>The seconds after which a replaced address is reported, since a page may replace it several
    /// times.</summary>
    private const float DelayOfOpenEvent = 0.5f;

    /// <summary>The root of the router tree.</summary>
    public required RouterComponent InternalRouter { get; init; }

    public SceneEvent<string> OnUrlOpened { get; } = new();

    /// <summary>Raised before <see cref="OnUrlOpened"/>, but only if a router has handled the address.</summary>
    public SceneEvent<string> OnInternalUrlOpened { get; } = new();

    public static string CurrentUrl => Current.Current?.Url ?? "/";

    /// <summary>An object that changes with each navigation to another page, but not if only the address is
    /// replaced.</summary>
    public static object? CurrentLocation => Current.Current;

    /// <summary>The history, from the current address to the first.</summary>
    public static IReadOnlyList<string> Bookmark
    {
        get => [.. Current.History];
        set => SetHistory(value, true);
    }

    public static IReadOnlyList<(string Name, string Value)> CurrentUrlParameters
    {
        get => GetUrlParameters(CurrentUrl);
        set => ReplaceCurrentUrl(ReplaceUrlParameters(CurrentUrl, value), true);
    }

    private static State Current => Stage.GetState<State>();

    private static RouterSingleton Router =>
        RegisteredInstance.OrNull() ?? throw new InvalidOperationException("The scene has no router.");

    public static IReadOnlyList<(string Name, string Value)> GetUrlParameters(string url) => UrlQuery.ReadPlain(url);

    public static string ReplaceUrlParameters(string url, IEnumerable<(string Name, string Value)>? pairs) =>
        UrlQuery.Replace(url, pairs);

    public static string? GetQueryFirstParameter(string name) => Url.Parse(CurrentUrl).GetQueryFirstParameter(name);

    /// <summary>Returns the form in which the history stores an address. Throws if no router handles it.</summary>
    public static string CanonicalizeUrl(string url) =>
        ReplaceUrlParameters(Router.InternalRouter.Canonicalize(url.Split('?')[0]), GetUrlParameters(url));

    /// <summary>Opens an address without adding it to the history.</summary>
    public static Promise Route(string url)
    {
        var pass = ReadyPromise.Then(static _ => Router).Then(router => router.RouteInternal(url));
        pass.Catch(error =>
        {
            Log.Error(Deeplinks.WithoutCode($"Can't open {url} due to {error}"));
            // Not reported if the user has gone elsewhere meanwhile.
            if (url == CurrentUrl)
                ReportFailed(url);
        });
        return pass;
    }

    /// <summary>Opens an address and adds it to the history. With <paramref name="allowExternal"/>, external addresses
    /// are opened outside the app.</summary>
    public static Promise PushUrl(string url, bool allowExternal = false, bool route = true)
    {
        if (allowExternal && Address.IsAllowed(url))
        {
            if (Stage.Running.Host.OpenAddress(url))
                return Promise.Resolved();
            ReportFailed(url);
            return Promise.Rejected(new InvalidOperationException($"Nothing here opens {url}"));
        }

        var canonical = CanonicalizeOrReport(url);
        var before = Current.Current;
        if (before?.Url != canonical)
            Current.Current = new(canonical, before);
        return !route ? Promise.Resolved()
            : Current.Current == before ? Route(canonical) : RouteOrReturn(before);
    }

    /// <summary>Goes back. The first page stays, and is opened again. An address that fails is skipped the next
    /// time.</summary>
    public static Promise PopUrl() => ReadyPromise.Then(static _ =>
    {
        var current = Current.Current ?? throw new InvalidOperationException("There is nothing to go back to.");
        var target = current.Previous ?? current;
        Log.Message(Deeplinks.WithoutCode($"[History] Pop {target.Url}"));
        if (target == current)
            return Route(target.Url);
        Current.Current = new(target.Url, target.Previous);
        var pass = RouteOrReturn(current);
        if (target.Previous is { } beforeTarget)
            pass.Catch(_ => target.ReplaceWith(beforeTarget));
        return pass;
    });

    /// <summary>Replaces the current address. If that fails, the old one stays and the error is logged, but not
    /// thrown.</summary>
    public static Promise ReplaceCurrentUrl(string url, bool route)
    {
        var canonical = CanonicalizeUrl(url);
        if (Current.Current is not { } current)
            return PushUrl(url, false, route);
        if (current.Url == canonical)
            return Promise.Resolved();
        if (route)
        {
            Current.Current = new(canonical, current.Previous);
            return RouteOrReturn(current).Catch(static _ => { });
        }

        current.Url = canonical;
        CoroutineHost.InvokeDelayed(DelayOfOpenEvent, () =>
        {
            if (CurrentUrl == canonical)
                Router.OnUrlOpened.Raise(canonical);
        });
        return Promise.Resolved();
    }

    /// <summary>Replaces the history. The first address becomes the current one.</summary>
    public static void SetHistory(IReadOnlyList<string> urls, bool route)
    {
        if (route && urls.Count == 0)
            throw new ArgumentException("No address to open.", nameof(urls));
        Current.Current = urls.Reverse().Aggregate((HistoryEntry?)null, static (before, url) => new(url, before));
        if (route)
            Route(CurrentUrl);
    }

    public static void ResetHistory() => Current.Current = null;

    public void PushHistory(string url) => PushUrl(url);

    public void PopHistory() => PopUrl();

    public void RouteInstance(string url) => Route(url);

    /// <summary>Opens the latest entry. If that fails, it is replaced by the other one, also in the history of pages
    /// that were opened meanwhile.</summary>
    private static Promise RouteOrReturn(HistoryEntry? otherwise)
    {
        var entry = Current.Current!;
        var pass = Route(entry.Url);
        pass.Catch(_ => entry.ReplaceWith(otherwise));
        return pass;
    }

    /// <summary>Routes an address. A listener that throws doesn't undo the navigation.</summary>
    private Promise RouteInternal(string url)
    {
        Log.Attention(Deeplinks.WithoutCode($"Routing to {url}"));
        // Compared now, because the page may replace its address while it opens.
        var isOutsideHistory = url != CurrentUrl;
        var previousLocation = RouterComponent.CurrentLocation;
        Promise navigation = new();
        Current.Navigation = navigation;
        var pass = InternalRouter.BeginRoute(url, url);
        if (RouterComponent.CurrentLocation != previousLocation)
            pass.Then(() => Current.IsOutsideHistory = isOutsideHistory);
        pass.WhenSettled(navigation.Resolve);
        foreach (var opened in new[] { OnInternalUrlOpened, OnUrlOpened })
        {
            pass.WhenSettled(() =>
            {
                if (pass.IsResolved)
                    opened.Raise(url);
            });
        }

        return pass;
    }

    private sealed class State
    {
        /// <summary>The current entry, or null before the first page.</summary>
        public HistoryEntry? Current
        {
            get => HistoryEntry.Resolve(field);
            set;
        }

        /// <summary>The addresses from the current one back to the first.</summary>
        public IEnumerable<string> History
        {
            get
            {
                for (var entry = Current; entry is not null; entry = entry.Previous)
                    yield return entry.Url;
            }
        }

        /// <summary>Whether the current page was opened without a history entry.</summary>
        public bool IsOutsideHistory { get; set; }

        public Promise Navigation { get; set; } = Promise.Resolved();
    }
}
