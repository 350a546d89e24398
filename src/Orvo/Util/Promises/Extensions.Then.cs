namespace Orvo.Core.Extensions.Promise;

using Promise = Orvo.Core.Promise;

/// <summary>Combines promises, tasks and threads. Results of other threads are settled on the main thread.</summary>
public static partial class Extensions
{
    public static Promise Then(this Promise promise) => promise;

    /// <summary>Returns a promise that resolves when both promises have resolved. The operation of the second one is
    /// already running.</summary>
    public static Promise Then(this Promise promise, Promise nextPromise) => promise.Then(() => nextPromise);

    public static Promise Then<T>(this Promise<T> promise, Promise nextPromise) => promise.Then(_ => nextPromise);

    /// <summary>Returns a promise that resolves at the same time, but has no value.</summary>
    public static Promise Then<T>(this Promise<T> promise) => promise.Then(static _ => { });

    public static Promise Then<T>(this Task<T> task) => task.PromiseOnMainThread().Then();

    /// <summary>Sets an observable to the promise's value, and returns a promise with the same value.</summary>
    public static Promise<T> Then<T>(this Promise<T> promise, IMutableObservable<T> observable) => promise.Then(value =>
    {
        observable.Reset(value);
        return value;
    });

    public static Promise Then(this Task task, Action then) => task.ProcessTask().Then(then);

    public static Promise<TOut> Then<TIn, TOut>(this Task<TIn> task, Func<TIn, TOut> then) =>
        task.ProcessTask().Then(then);
}
