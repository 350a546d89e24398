namespace Tamsil;

using Orvo.Core;

/// <summary>Where things are registered that end together with something else.</summary>
public interface IDisposableLifetimeController
{
    /// <summary>Gives the object back. After the end of the lifetime it is disposed at once.</summary>
    T Own<T>(T disposable) where T : IDisposable?;

    /// <summary>After the end of the lifetime the action runs at once.</summary>
    void OnDispose(Action? disposal);

    void OnDispose(params IEnumerable<Action?> disposals);

    /// <summary>After the end of the lifetime nothing happens.</summary>
    void SubscribeForLifetime<T>(
        IObservable<T>? observable, Action<T> handler,
        ObservableSubscription subscriptionType = ObservableSubscription.Hot);
}
