namespace Tamsil;

using Orvo.Core;

/// <summary>Registers objects and actions that end together with something else.</summary>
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
