namespace Tamsil;

using Orvo.Core;

/// Where things are registered that end together with something else.
public interface IDisposableLifetimeController
{
    /// Gives the object back. After the end of the lifetime it is disposed at once.
    T Own<T>(T disposable) where T : IDisposable?;

    /// After the end of the lifetime the action runs at once.
    void OnDispose(Action? disposal);

    void OnDispose(params IEnumerable<Action?> disposals);

    /// After the end of the lifetime nothing happens.
    void SubscribeForLifetime<T>(
        IObservable<T>? observable, Action<T> handler,
        ObservableSubscription subscriptionType = ObservableSubscription.Hot);
}
