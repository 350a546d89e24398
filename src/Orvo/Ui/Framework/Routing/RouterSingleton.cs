using Modules.Deeplinks;

namespace Orvo.UI;

/// <summary>Opens pages by their URLs, and keeps the history, also from one scene to the next.</summary>
public sealed partial class RouterSingleton : SingletonPromiseBehaviour<RouterSingleton>
{
    /// <summary>The time in seconds after which a replaced URL is reported, since a page may replace it several times
    /// in a row.</summary>
    private const float DelayOfOpenEvent = 0.5f;

    /// <summary>The root of the router tree.</summary>
    public required RouterComponent InternalRouter { get; init; }

    public SceneEvent<string> OnUrlOpened { get; } = new();

    /// <summary>Raised before <see cref="OnUrlOpened"/>, but not if a page has only replaced its own URL.</summary>
    public SceneEvent<string> OnInternalUrlOpened { get; } = new();

    public static string CurrentUrl => Current.Entry?.Url ?? "/";

    /// <summary>Identifies the current location. Each navigation replaces this object; a page that only replaces its
    /// own URL doesn't.</summary>
    public static object? CurrentLocation => Current.Entry;

    /// <summary>The URLs of the history, from the current one back to the first. If set, the first in the list is
    /// opened.</summary>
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

    public static IReadOnlyList<(string Name, string Value)> GetUrlParameters(string url) => UrlQuery.ParsePairs(url);

    public static string ReplaceUrlParameters(string url, IEnumerable<(string Name, string Value)>? pairs) =>
        UrlQuery.Replace(url, pairs);

    public static string? GetQueryFirstParameter(string name) => Url.Parse(CurrentUrl).GetQueryFirstParameter(name);

    /// <summary>Returns the form in which the history stores a URL. Throws if no router handles it.</summary>
    public static string CanonicalizeUrl(string url) =>
        ReplaceUrlParameters(Router.InternalRouter.Canonicalize(url.Split('?')[0]), GetUrlParameters(url));

    /// <summary>Opens a URL without adding it to the history.</summary>
    public static Promise Route(string url)
    {
        var opening = ReadyPromise.Then(static _ => Router).Then(router => router.RouteInternal(url));
        opening.Catch(error =>
        {
            Log.Error(Deeplinks.RedactSecrets($"Can't open {url} due to {error}"));
            // Not reported if the user has gone elsewhere meanwhile.
            if (url == CurrentUrl)
                ReportFailed(url);
        });
        return opening;
    }

    /// <summary>Opens a URL and adds it to the history.</summary>
    /// <param name="url">The URL.</param>
    /// <param name="allowExternal">Whether URLs of the web are opened outside the app.</param>
    /// <param name="route">Whether the page is opened. Otherwise the URL is only added.</param>
    public static Promise PushUrl(string url, bool allowExternal = false, bool route = true)
    {
        if (allowExternal && ExternalUrl.IsAllowed(url))
        {
            if (Stage.Running.Host.OpenUrl(url))
                return Promise.Resolved();
            ReportFailed(url);
            return Promise.Rejected(new InvalidOperationException($"Nothing here opens {url}"));
        }

        var canonical = CanonicalizeOrReport(url);
        var before = Current.Entry;
        if (!IsCurrentPage(canonical))
            Current.Entry = new(canonical, before);
        // If the URL was the current one already, there is no new entry to remove after an error.
        return !route ? Promise.Resolved()
            : Current.Entry == before ? Route(canonical) : RouteOrReturn(before);
    }

    /// <summary>Goes back in the history. The first page stays, and is opened again. An entry that can't be opened is
    /// skipped the next time.</summary>
    public static Promise PopUrl() => ReadyPromise.Then(static _ =>
    {
        var current = Current.Entry ?? throw new InvalidOperationException("There is nothing to go back to.");
        var target = current.Previous ?? current;
        Log.Message(Deeplinks.RedactSecrets($"[History] Pop {target.Url}"));
        if (target == current)
            return Route(target.Url);
        Current.Entry = new(target.Url, target.Previous);
        var opening = RouteOrReturn(current);
        if (target.Previous is { } beforeTarget)
            opening.Catch(_ => target.ReplaceWith(beforeTarget));
        return opening;
    });

    /// <summary>Replaces the current URL. If the new one can't be opened, the old one stays, and the error is logged,
    /// but not thrown.</summary>
    /// <param name="url">The new URL.</param>
    /// <param name="route">Whether its page is opened. Otherwise only the URL changes.</param>
    public static Promise ReplaceCurrentUrl(string url, bool route)
    {
        var canonical = CanonicalizeUrl(url);
        if (Current.Entry is not { } current)
            return PushUrl(url, false, route);
        if (current.Url == canonical)
            return Promise.Resolved();
        if (route)
        {
            Current.Entry = new(canonical, current.Previous);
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

    /// <summary>Replaces the history. The first URL becomes the current one, and is opened if <paramref name="route"/>
    /// is set.</summary>
    public static void SetHistory(IReadOnlyList<string> urls, bool route)
    {
        if (route && urls.Count == 0)
            throw new ArgumentException("There is no URL to open.", nameof(urls));
        Current.Entry = urls.Reverse().Aggregate((HistoryEntry?)null, static (before, url) => new(url, before));
        if (route)
            Route(CurrentUrl);
    }

    public static void ResetHistory() => Current.Entry = null;

    // For scene events, which can only call methods of an instance.
    public void PushHistory(string url) => PushUrl(url);

    public void PopHistory() => PopUrl();

    public void RouteInstance(string url) => Route(url);

    /// <summary>Opens the current entry. If that fails, the entry is replaced by the fallback, also in the history of
    /// pages that were opened meanwhile.</summary>
    private static Promise RouteOrReturn(HistoryEntry? fallback)
    {
        var entry = Current.Entry!;
        var opening = Route(entry.Url);
        opening.Catch(_ => entry.ReplaceWith(fallback));
        return opening;
    }

    /// <summary>Passes a URL to the routers, and raises the events after that. An exception in a listener doesn't make
    /// the navigation fail.</summary>
    private Promise RouteInternal(string url)
    {
        Log.Attention(Deeplinks.RedactSecrets($"Routing to {url}"));
        // Compared now, because the page may replace its URL while it opens.
        var isOutsideHistory = !IsCurrentPage(url);
        var previousLocation = RouterComponent.CurrentLocation;
        Promise navigation = new();
        Current.Navigation = navigation;
        var opening = InternalRouter.BeginRoute(url, url);
        if (RouterComponent.CurrentLocation != previousLocation)
            opening.Then(() => Current.IsOutsideHistory = isOutsideHistory);
        opening.WhenSettled(navigation.Resolve);
        foreach (var openedEvent in new[] { OnInternalUrlOpened, OnUrlOpened })
        {
            opening.WhenSettled(() =>
            {
                if (opening.IsResolved)
                    openedEvent.Raise(url);
            });
        }

        return opening;
    }

    private sealed class State
    {
        /// <summary>The current entry, or null before the first page.</summary>
        public HistoryEntry? Entry
        {
            get => HistoryEntry.Resolve(field);
            set;
        }

        /// <summary>The URLs from the current one back to the first.</summary>
        public IEnumerable<string> History
        {
            get
            {
                for (var entry = Entry; entry is not null; entry = entry.Previous)
                    yield return entry.Url;
            }
        }

        /// <summary>Whether the current page was opened without a history entry.</summary>
        public bool IsOutsideHistory { get; set; }

        public Promise Navigation { get; set; } = Promise.Resolved();
    }
}
