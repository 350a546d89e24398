namespace Ostra.Cloud.Firebase;

/// <summary>Continues with the cloud's answer in a later frame, also after an error.</summary>
public static class OrvoTaskExtensions
{
    private static readonly TaskScheduler Frames = new FrameScheduler();

    public static Task ContinueWithOnEngineThread(this Task task, Action<Task> continuation) =>
        task.ContinueWith(continuation, Frames);

    public static Task ContinueWithOnEngineThread(
        this Task task, Action<Task> continuation, CancellationTokenSource cancellation) =>
        task.ContinueWith(continuation, cancellation.Token, TaskContinuationOptions.None, Frames);

    public static Task ContinueWithOnEngineThread<T>(this Task<T> task, Action<Task<T>> continuation) =>
        task.ContinueWith(continuation, Frames);

    public static Task<TResult> ContinueWithOnEngineThread<TResult>(
        this Task task, Func<Task, TResult> continuation) => task.ContinueWith(continuation, Frames);

    public static Task<TResult> ContinueWithOnEngineThread<TResult>(
        this Task task, Func<Task, TResult> continuation, CancellationTokenSource cancellation) =>
        task.ContinueWith(continuation, cancellation.Token, TaskContinuationOptions.None, Frames);

    public static Task<TResult> ContinueWithOnEngineThread<T, TResult>(
        this Task<T> task, Func<Task<T>, TResult> continuation) => task.ContinueWith(continuation, Frames);

    private sealed class FrameScheduler : TaskScheduler
    {
        protected override void QueueTask(Task task) => EngineMainThread.Invoke(() => TryExecuteTask(task));

        protected override bool TryExecuteTaskInline(Task task, bool taskWasPreviouslyQueued) => false;

        protected override IEnumerable<Task> GetScheduledTasks() => [];
    }
}
