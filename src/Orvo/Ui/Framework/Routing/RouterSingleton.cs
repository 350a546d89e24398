using System.Collections.Immutable;
using Modules.Deeplinks;

namespace Orvo.UI;

/// Opens addresses, and remembers the way to the present one. The history outlives scenes.
public sealed partial class RouterSingleton : SingletonPromiseBehaviour<RouterSingleton>
{
    private const float DelayOfOpenEvent = 0.5f;

    /// The root of the tree.
    public required RouterComponent InternalRouter { get; init; }

    public SceneEvent<string> OnUrlOpened { get; } = new();

    /// Comes before <see cref="OnUrlOpened"/>, and only if something was really routed.
    public SceneEvent<string> OnInternalUrlOpened { get; } = new();

    public static string CurrentUrl => Own.History.IsEmpty ? "/" : Own.History.Peek();

    /// The whole history, the present address first.
    public static IReadOnlyList<string> Bookmark
    {
        get => [.. Own.History];
        set => SetHistory(value, true);
    }

    public static IReadOnlyList<(string Name, string Value)> CurrentUrlParameters
    {
        get => GetUrlParameters(CurrentUrl);
        set => ReplaceCurrentUrl(ReplaceUrlParameters(CurrentUrl, value), true);
    }

    private static Way Own => Stage.Of<Way>();

    private static RouterSingleton Router =>
        RegisteredInstance.OrNone() ?? throw new InvalidOperationException("The scene has no router.");

    public static IReadOnlyList<(string Name, string Value)> GetUrlParameters(string url) => UrlQuery.ReadPlain(url);

    public static string ReplaceUrlParameters(string url, IEnumerable<(string Name, string Value)>? pairs) =>
        UrlQuery.Replace(url, pairs);

    public static string? GetQueryFirstParameter(string name) => Url.Parse(CurrentUrl).GetQueryFirstParameter(name);

    /// The one spelling by which the history knows a place. Throws where no router leads on.
    public static string CanonicalizeUrl(string url) =>
        ReplaceUrlParameters(Router.InternalRouter.Canonicalize(url.Split('?')[0]), GetUrlParameters(url));

    /// Opens an address without a trace in the history.
    public static Promise Route(string url)
    {
        var pass = ReadyPromise.Then(static _ => Router).Then(router => router.Open(url));
        pass.Catch(static error => Log.Error(Deeplinks.WithoutCode($"{error}")));
        return pass;
    }

    /// With `allowExternal` an address of the world outside opens there.
    public static Promise PushUrl(string url, bool allowExternal = false, bool route = true)
    {
        if (allowExternal && Address.MayLeave(url))
            return Stage.Running.Host.OpenAddress(url)
                ? Promise.Resolved()
                : Promise.Rejected(new InvalidOperationException($"Nothing here opens {url}"));
        var canonical = CanonicalizeUrl(url);
        var before = Own.History;
        Own.History = Put(canonical, before);
        return route ? RouteOrReturn(canonical, before) : Promise.Resolved();
    }

    /// Back to where one came from. The first place stays, and opens again. One that can't be opened any more is left
    /// out the next time.
    public static Promise PopUrl() => ReadyPromise.Then(static _ =>
    {
        var before = Own.History;
        if (before.IsEmpty)
            throw new InvalidOperationException("There is nothing to go back to.");
        if (!before.Pop().IsEmpty)
            Own.History = before.Pop();
        Log.Message(Deeplinks.WithoutCode($"[History] Pop {CurrentUrl}"));
        var behind = Own.History.Pop();
        return RouteOrReturn(CurrentUrl, behind.IsEmpty ? before : Put(before.Peek(), behind));
    });

    /// A failure is logged and leaves the old address; it rejects nothing.
    public static Promise ReplaceCurrentUrl(string url, bool route)
    {
        var canonical = CanonicalizeUrl(url);
        if (Own.History.IsEmpty)
            return PushUrl(url, false, route);
        var before = Own.History;
        if (before.Peek() == canonical)
            return Promise.Resolved();
        Own.History = Put(canonical, before.Pop());
        if (route)
            return RouteOrReturn(canonical, before).Catch(static _ => { });
        CoroutineHost.InvokeDelayed(DelayOfOpenEvent, () =>
        {
            if (CurrentUrl == canonical)
                Router.OnUrlOpened.Raise(canonical);
        });
        return Promise.Resolved();
    }

    /// The first address becomes the present one.
    public static void SetHistory(IReadOnlyList<string> urls, bool route)
    {
        if (route && urls.Count == 0)
            throw new ArgumentException("No address to open.", nameof(urls));
        Own.History = ImmutableStack.CreateRange(urls.Reverse());
        if (route)
            Route(CurrentUrl);
    }

    public static void ResetHistory() => Own.History = [];

    public void PushHistory(string url) => PushUrl(url);

    public void PopHistory() => PopUrl();

    public void RouteInstance(string url) => Route(url);

    /// Where the address can't be opened, the history is as it was given, below whatever has been opened meanwhile.
    private static Promise RouteOrReturn(string url, ImmutableStack<string> otherwise)
    {
        var attempt = Own.History;
        var pass = Route(url);
        pass.Catch(_ => Own.History = Exchange(Own.History));
        return pass;

        ImmutableStack<string> Exchange(ImmutableStack<string> history) =>
            history == attempt ? otherwise
            : history.IsEmpty ? history
            : Put(history.Peek(), Exchange(history.Pop()));
    }

    /// Nobody goes back from a place to the same place.
    private static ImmutableStack<string> Put(string url, ImmutableStack<string> history) =>
        history.IsEmpty || history.Peek() != url ? history.Push(url) : history;

    /// Whoever fails at hearing of it does not undo it.
    private Promise Open(string url)
    {
        Log.Attention(Deeplinks.WithoutCode($"Routing to {url}"));
        // Asked now: a page may have given its place another spelling by the time that it is open.
        var isOffTheWay = url != CurrentUrl;
        var before = RouterComponent.CurrentPlace;
        Promise arrival = new();
        Own.Arrival = arrival;
        var pass = InternalRouter.BeginRoute(url, url);
        pass.Catch(error => Log.Error(Deeplinks.WithoutCode($"Can't open {url} due to {error.Message}")));
        if (RouterComponent.CurrentPlace != before)
            pass.Then(() => Own.IsOffTheWay = isOffTheWay);
        pass.WhenSettled(arrival.Resolve);
        foreach (var opened in new[] { OnInternalUrlOpened, OnUrlOpened })
            pass.WhenSettled(() =>
            {
                if (pass.IsResolved)
                    opened.Raise(url);
            });
        return pass;
    }

    /// How the learner has come here.
    private sealed class Way
    {
        /// Never changed in place, so that a failed navigation can tell whether another has come since.
        public ImmutableStack<string> History { get; set; } = [];

        /// The present place was opened without a trace in the history.
        public bool IsOffTheWay { get; set; }

        public Promise Arrival { get; set; } = Promise.Resolved();
    }
}
