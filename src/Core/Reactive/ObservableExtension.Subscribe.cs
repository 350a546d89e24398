/*
 * Connects callbacks to observables through the OnValueChanged delegate, and builds one-shot waits
 * on top. Both waits subscribe a local Listen function, which gets the current value first and
 * later ones as they change, and unsubscribes before it settles the promise or task. With a null
 * observable, nothing is delivered.
 */
namespace Orvo.Core;

public static partial class ObservableExtension
{
    public static void Subscribe<T>(
        this IObservable<T>? observable, Action<T> callback, ObservableSubscription kind = ObservableSubscription.Hot)
    {
        if (observable is null)
            return;
        // Added before the hot call, so that a callback which unsubscribes during that call finds
        // itself in the delegate. In the other order, a WaitFor that is satisfied at once would
        // stay subscribed.
        observable.OnValueChanged += callback;
        if (kind == ObservableSubscription.Hot)
            callback(observable.Value);
    }

    public static void Unsubscribe<T>(this IObservable<T>? observable, Action<T> callback)
    {
        if (observable is not null)
            observable.OnValueChanged -= callback;
    }

    /// <summary>Subscribes, and adds the action that unsubscribes to the caller's delegate.</summary>
    public static void SubscribeWithDestructor<T>(
        this IObservable<T> observable, Action<T> callback, ref Action? unsubscribeHandler)
    {
        observable.Subscribe(callback);
        unsubscribeHandler += () => observable.Unsubscribe(callback);
    }

    /// <summary>Sets the value.</summary>
    public static void Reset<T>(this IMutable<T> mutable, T value)
    {
        // An Observable takes the value directly. Others get an update that ignores the old value;
        // a MutableObservable queues it, so its Value can still be the old one afterwards.
        if (mutable is Observable<T> observable)
            observable.Value = value;
        else
            mutable.Swap(_ => value);
    }

    /// <summary>Resolves with the first value that matches the predicate, which can be the current one. Rejects if
    /// <paramref name="throwOn"/> returns an exception for a value before that.</summary>
    public static Promise<T> WaitFor<T>(
        this IObservable<T>? observable, Func<T, bool> predicate, Func<T, Exception?>? throwOn = null)
    {
        Promise<T> promise = new();
        observable.Subscribe(Listen);
        return promise;

        void Listen(T value)
        {
            try
            {
                if (predicate(value))
                {
                    // Removed first, since settling runs the promise's handlers inside this call,
                    // and one of them may change the observable again.
                    observable.Unsubscribe(Listen);
                    promise.TryResolve(value);
                }
                else if (throwOn?.Invoke(value) is { } error)
                {
                    // Thrown to reach the catch below, so that this error and a failing predicate
                    // reject the promise alike.
                    throw error;
                }
            }
            catch (Exception error)
            {
                observable.Unsubscribe(Listen);
                promise.TryReject(error);
            }
        }
    }

    public static Task<T> WaitForAsync<T>(
        this IObservable<T>? observable, Func<T, bool> predicate, CancellationToken token = default)
    {
        // The awaiting method continues during the notification, as with promises.
        TaskCompletionSource<T> source = new();
        observable.Subscribe(Listen);
        // A token that is already cancelled runs this at once, which is why the subscription comes
        // first. If value and cancellation both arrive, the Try methods let the second do nothing.
        token.Register(() =>
        {
            observable.Unsubscribe(Listen);
            source.TrySetCanceled(token);
        });
        return source.Task;

        void Listen(T value)
        {
            try
            {
                if (!predicate(value))
                    return;
            }
            catch (Exception error)
            {
                observable.Unsubscribe(Listen);
                source.TrySetException(error);
                return;
            }

            observable.Unsubscribe(Listen);
            source.TrySetResult(value);
        }
    }

    /// <summary>Returns an observable with a default in place of null.</summary>
    public static IMutableObservable<T> WithNullFallback<T>(this IMutableObservable<T> source, T defaultValue) =>
        source.CursorGetSet(value => value ?? defaultValue, (_, value) => value);

    public static IObservable<T> WithNullFallback<T>(this IObservable<T> source, T defaultValue) =>
        source.Cursor(value => value ?? defaultValue);
}
