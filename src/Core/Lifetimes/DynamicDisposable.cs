using System.Runtime.CompilerServices;

namespace Tamsil;

using Orvo.Core;

/// <summary>Runs everything that was registered, in order and each once, when it is disposed. It belongs to the main
/// thread.</summary>
public class DynamicDisposable : IDisposableLifetimeController, IDisposable
{
    private readonly Queue<Action> _disposals = [];
    private bool _isDisposed;

    ~DynamicDisposable()
    {
        // What is to be undone belongs to the main thread, and a failure on this one would end the process.
        if (_disposals.Count > 0)
            MainThread.Post(DisposeForgotten);
    }

    public T Own<T>(T disposable) where T : IDisposable?
    {
        if (disposable is not null)
            OnDispose(disposable.Dispose);
        return disposable;
    }

    /// <summary>For several at once: a single one is better owned by the other, which gives it back.</summary>
    [OverloadResolutionPriority(-1)]
    public void Own(params IEnumerable<IDisposable?> disposables)
    {
        IDisposable[] owned = [.. disposables.OfType<IDisposable>()];
        OnDispose(() =>
        {
            foreach (var disposable in owned)
                disposable.Dispose();
        });
    }

    public void OnDispose(Action? disposal)
    {
        if (disposal is null)
            return;
        if (_isDisposed)
            disposal();
        else
            _disposals.Enqueue(disposal);
    }

    public void OnDispose(params IEnumerable<Action?> disposals)
    {
        foreach (var disposal in disposals)
            OnDispose(disposal);
    }

    public void SubscribeForLifetime<T>(
        IObservable<T>? observable, Action<T> handler,
        ObservableSubscription subscriptionType = ObservableSubscription.Hot)
    {
        if (_isDisposed)
            return;
        OnDispose(() => observable.Unsubscribe(handler));
        observable.Subscribe(handler, subscriptionType);
    }

    /// <summary>After a failure it can be called again for what is left. What a disposal registers has its turn as
    /// well.</summary>
    public void Dispose()
    {
        while (_disposals.TryDequeue(out var disposal))
            disposal();
        _isDisposed = true;
        GC.SuppressFinalize(this);
    }

    private void DisposeForgotten()
    {
        try
        {
            Dispose();
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }
}
