/*
 * Hands each overload's continuation to ContinueWith together with one shared scheduler, whose
 * QueueTask passes the work to EngineMainThread.Invoke. The continuation receives the finished
 * task itself, so it has to look at the task's state first: reading the Result of a failed one
 * throws.
 */
namespace Ostra.Cloud.Firebase;

/// <summary>Continues after a task on the main thread, in a later frame. Also continues if the task has
/// failed.</summary>
public static class OrvoTaskExtensions
{
    private static readonly TaskScheduler FrameQueue = new FrameScheduler();

    public static Task ContinueWithOnEngineThread(this Task task, Action<Task> continuation) =>
        task.ContinueWith(continuation, FrameQueue);

    /// <summary>
    /// If the token is cancelled before the continuation starts, the continuation doesn't run, and
    /// the returned task ends as cancelled.
    /// </summary>
    public static Task ContinueWithOnEngineThread(
        this Task task, Action<Task> continuation, CancellationTokenSource cancellation) =>
        task.ContinueWith(continuation, cancellation.Token, TaskContinuationOptions.None, FrameQueue);

    public static Task ContinueWithOnEngineThread<T>(this Task<T> task, Action<Task<T>> continuation) =>
        task.ContinueWith(continuation, FrameQueue);

    public static Task<TResult> ContinueWithOnEngineThread<TResult>(
        this Task task, Func<Task, TResult> continuation) => task.ContinueWith(continuation, FrameQueue);

    public static Task<TResult> ContinueWithOnEngineThread<TResult>(
        this Task task, Func<Task, TResult> continuation, CancellationTokenSource cancellation) =>
        task.ContinueWith(continuation, cancellation.Token, TaskContinuationOptions.None, FrameQueue);

    public static Task<TResult> ContinueWithOnEngineThread<T, TResult>(
        this Task<T> task, Func<Task<T>, TResult> continuation) => task.ContinueWith(continuation, FrameQueue);

    private sealed class FrameScheduler : TaskScheduler
    {
        protected override void QueueTask(Task task) => EngineMainThread.Invoke(() => TryExecuteTask(task));

        /// <summary>
        /// Refusing keeps a thread that waits for the continuation from running it on the spot, so
        /// it can only go through the queue.
        /// </summary>
        protected override bool TryExecuteTaskInline(Task task, bool taskWasPreviouslyQueued) => false;

        protected override IEnumerable<Task> GetScheduledTasks() => [];
    }
}
