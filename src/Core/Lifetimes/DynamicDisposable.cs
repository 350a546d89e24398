using System.Runtime.CompilerServices;

namespace Tamsil;

// Inside the namespace, so that IObservable isn't the one of System.
using Orvo.Core;

/// <summary>Runs all registered disposals, each once and in their order, when it is disposed. Used on the main
/// thread.</summary>
public class DynamicDisposable : IDisposableLifetimeController, IDisposable
{
    private readonly Queue<Action> _disposals = [];
    private bool _isDisposed;

    ~DynamicDisposable()
    {
        // The disposals have to run on the main thread, and an exception on this one would end the process.
        if (_disposals.Count > 0)
            MainThread.Post(DisposeForgotten);
    }

    public T Own<T>(T disposable) where T : IDisposable?
    {
        if (disposable is not null)
            OnDispose(disposable.Dispose);
        return disposable;
    }

    /// <summary>Registers several objects. For a single one use the other overload, which returns it.</summary>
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

    /// <summary>Runs the disposals, also those that they register. After an exception it can be called again for the
    /// rest.</summary>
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
