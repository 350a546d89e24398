namespace Orvo.Core;

/// <summary>A behaviour that can tie callbacks and subscriptions to its lifecycle: they end when it is disabled or
/// destroyed.</summary>
public abstract class LifecycleBehaviour : BasicBehaviour
{
    private readonly List<Action> _onEnableOnce = [];
    private readonly List<Action> _onDisableOnce = [];
    private readonly List<Action> _onEnable = [];
    private readonly List<Action> _onDisable = [];
    private readonly List<Action> _onDestroy = [];

    protected override void EnableStep() => Run(_onEnableOnce, _onEnable);

    protected override void DisableStep() => Run(_onDisableOnce, _onDisable);

    protected override void DestroyStep() => Run(_onDestroy);

    protected void InvokeOnEnable(Action callback) => _onEnable.Add(callback);

    protected void InvokeOnceOnEnable(Action callback) => _onEnableOnce.Add(callback);

    protected void InvokeOnceOnDisable(Action callback) => _onDisableOnce.Add(callback);

    protected void InvokeOnDestroy(Action callback) => _onDestroy.Add(callback);

    protected void SubscribeUntilDisable<T>(
        IObservable<T>? observable, Action<T> callback,
        ObservableSubscription subscription = ObservableSubscription.Hot) =>
        SubscribeUntilDisable(
            () => observable.Subscribe(callback, subscription), () => observable.Unsubscribe(callback));

    protected void SubscribeUntilDisable<T>(SceneEvent<T> engineEvent, Action<T> callback) =>
        SubscribeUntilDisable(() => engineEvent.AddListener(callback), () => engineEvent.RemoveListener(callback));

    protected void SubscribeUntilDisable(SceneEvent engineEvent, Action callback) =>
        SubscribeUntilDisable(() => engineEvent.AddListener(callback), () => engineEvent.RemoveListener(callback));

    /// <summary>Subscribes to an event of another object until the behaviour is disabled.</summary>
    protected void SubscribeUntilDisable(Action subscribe, Action unsubscribe)
    {
        // Registered first, since the subscription has to end even if the first callback throws.
        InvokeOnceOnDisable(unsubscribe);
        subscribe();
    }

    protected void SubscribeUntilDestroy<T>(
        IObservable<T>? observable, Action<T> callback,
        ObservableSubscription subscription = ObservableSubscription.Hot) =>
        SubscribeUntilDestroy(
            () => observable.Subscribe(callback, subscription), () => observable.Unsubscribe(callback));

    protected void SubscribeUntilDestroy(SceneEvent engineEvent, Action callback) =>
        SubscribeUntilDestroy(() => engineEvent.AddListener(callback), () => engineEvent.RemoveListener(callback));

    protected void SubscribeUntilDestroy<T>(SceneEvent<T> engineEvent, Action<T> callback) =>
        SubscribeUntilDestroy(() => engineEvent.AddListener(callback), () => engineEvent.RemoveListener(callback));

    /// <summary>Subscribes to an event of another object until the behaviour is destroyed. Does nothing if it already
    /// is.</summary>
    protected void SubscribeUntilDestroy(Action subscribe, Action unsubscribe)
    {
        if (!Exists)
            return;
        InvokeOnDestroy(unsubscribe);
        subscribe();
    }

    protected void SubscribeWhileEnabled<T>(
        IObservable<T>? observable, Action<T> callback,
        ObservableSubscription subscription = ObservableSubscription.Hot) =>
        SubscribeWhileEnabled(
            () => observable.Subscribe(callback, subscription), () => observable.Unsubscribe(callback));

    protected void SubscribeWhileEnabled<T>(SceneEvent<T> engineEvent, Action<T> callback) =>
        SubscribeWhileEnabled(() => engineEvent.AddListener(callback), () => engineEvent.RemoveListener(callback));

    /// <summary>Disposes the objects when this behaviour is destroyed, or now if it already is.</summary>
    protected void DisposeOnDestroy(params ReadOnlySpan<IDisposable> disposables)
    {
        foreach (var disposable in disposables)
        {
            if (Exists)
                InvokeOnDestroy(disposable.Dispose);
            else
                disposable.Dispose();
        }
    }

    /// <summary>Destroys the objects when this behaviour is destroyed, or now if it already is.</summary>
    protected void DestoryOnDestroy(params ReadOnlySpan<SceneObject> engineObjects)
    {
        foreach (var target in engineObjects)
        {
            if (Exists)
                InvokeOnDestroy(target.Destroy);
            else
                target.Destroy();
        }
    }

    private void SubscribeWhileEnabled(Action subscribe, Action unsubscribe)
    {
        InvokeOnEnable(subscribe);
        InvokeOnDisable(unsubscribe);
        // In an inactive tree the behaviour isn't enabled yet, and its enable step runs later.
        if (ActiveAndEnabled)
            subscribe();
    }

    private void InvokeOnDisable(Action callback) => _onDisable.Add(callback);

    /// <summary>Runs the callbacks. Those that run once are removed even if one of them throws.</summary>
    private static void Run(List<Action> once, List<Action> always)
    {
        try
        {
            Run(once);
        }
        finally
        {
            once.Clear();
        }

        Run(always);
    }

    /// <summary>Runs the callbacks. Those that are added meanwhile wait for the next time.</summary>
    private static void Run(List<Action> callbacks)
    {
        for (int i = 0, count = callbacks.Count; i < count; i++)
            callbacks[i]();
    }
}
