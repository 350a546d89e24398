namespace Orvo.Core.Extensions.Promise;

using Promise = Orvo.Core.Promise;

public static partial class Extensions
{
    /// <summary>Runs the action on a pool thread now. Unlike <see cref="ThenThreaded(Promise, Action)"/>, it doesn't
    /// wait for the promise, which isn't used.</summary>
    public static Promise Threaded(this Promise promise, Action process) => Task.Run(process).ProcessTask();

    public static Promise Threaded(this Promise promise, Task task) => task.ProcessTask();

    public static Promise<T> Threaded<T>(this Promise<T> promise, Func<T> process) => Task.Run(process).ProcessTask();

    public static Promise<T> Threaded<T>(this Promise<T> promise, Task<T> task) => task.ProcessTask();

    /// <summary>Runs the action on a pool thread after the promise has resolved.</summary>
    public static Promise ThenThreaded(this Promise promise, Action process) =>
        promise.Then(() => Task.Run(process).ProcessTask());

    public static Promise ThenThreaded<T>(this Promise<T> promise, Action process) =>
        promise.Then(_ => Task.Run(process).ProcessTask());

    public static Promise<T> ThenThreaded<T>(this Promise promise, Func<T> process) =>
        promise.Then(() => Task.Run(process).ProcessTask());

    public static Promise<T> ThenThreaded<T>(this Promise<T> promise, Func<T> process) =>
        promise.Then(_ => Task.Run(process).ProcessTask());

    public static Promise ThenThreaded(this Promise promise, Task task) => promise.Then(() => task.ProcessTask());

    public static Promise<T> ThenThreaded<T>(this Promise<T> promise, Task<T> task) =>
        promise.Then(_ => task.ProcessTask());

    public static Promise<TOut> ThenThreaded<TIn, TOut>(this Promise<TIn> promise, Func<TIn, TOut> transform) =>
        promise.Then(value => Task.Run(() => transform(value)).ProcessTask());

    /// <summary>Returns a promise with the task's result. It is settled on the main thread in a later frame, never
    /// during this call.</summary>
    public static Promise PromiseOnMainThread(this Task task)
    {
        Promise promise = new();
        Settle(task, promise, () => promise.Resolve());
        return promise;
    }

    public static Promise<T> PromiseOnMainThread<T>(this Task<T> task)
    {
        Promise<T> promise = new();
        Settle(task, promise, () => promise.Resolve(task.Result));
        return promise;
    }

    // Other names for PromiseOnMainThread.
    public static Promise PromiseOnEngineThread(this Task task) => task.PromiseOnMainThread();

    public static Promise<T> PromiseOnEngineThread<T>(this Task<T> task) => task.PromiseOnMainThread();

    public static void ResolveOnCompletion(this Promise promise, Task task) =>
        task.PromiseOnMainThread().Forward(promise);

    public static void ResolveOnCompletion<T>(this Promise<T> promise, Task<T> task) =>
        task.PromiseOnMainThread().Forward(promise);

    // Other names for PromiseOnMainThread.
    public static Promise ProcessTask(this Task task) => task.PromiseOnMainThread();

    public static Promise<T> ProcessTask<T>(this Task<T> task) => task.PromiseOnMainThread();

    /// <summary>Returns a promise with the same result that is settled on the main thread.</summary>
    public static Promise ToMainThread(this Promise promise)
    {
        Promise mainThreadPromise = new();
        promise.WhenSettled(() => EngineMainThread.Invoke(() => promise.Forward(mainThreadPromise)));
        return mainThreadPromise;
    }

    public static Promise<T> ToMainThread<T>(this Promise<T> promise)
    {
        Promise<T> mainThreadPromise = new();
        promise.WhenSettled(() => EngineMainThread.Invoke(() => promise.Forward(mainThreadPromise)));
        return mainThreadPromise;
    }

    private static void Settle(Task task, PromiseBase promise, Action resolve) => task.ContinueWith(
        done =>
        {
            // Read here, because the exception would count as unobserved if no further frame came.
            var error = done.Exception;
            EngineMainThread.Invoke(() =>
            {
                if (error is not null)
                    promise.Reject(error.InnerExceptions.FirstOrDefault() ?? error);
                else if (done.IsCanceled)
                    promise.Reject(new OperationCanceledException());
                else
                    resolve();
            });
        },
        CancellationToken.None, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
}
