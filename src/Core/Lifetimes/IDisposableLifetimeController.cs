namespace Tamsil;

// Inside the namespace, so that IObservable isn't the one of System.
using Orvo.Core;

/// <summary>A lifetime, such as that of a page. When it ends, the registered objects are disposed and the registered
/// actions run.</summary>
public interface IDisposableLifetimeController
{
    /// <summary>Registers the object, and returns it. After the end of the lifetime it is disposed at once.</summary>
    T Own<T>(T disposable) where T : IDisposable?;

    /// <summary>Registers an action. After the end of the lifetime it runs at once.</summary>
    void OnDispose(Action? disposal);

    void OnDispose(params IEnumerable<Action?> disposals);

    /// <summary>Subscribes until the end of the lifetime. Does nothing after that.</summary>
    void SubscribeForLifetime<T>(
        IObservable<T>? observable, Action<T> handler,
        ObservableSubscription subscriptionType = ObservableSubscription.Hot);
}
