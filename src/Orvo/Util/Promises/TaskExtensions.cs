namespace Orvo.Core.Extensions.Promise;

using Promise = Orvo.Core.Promise;

/// <summary>Converts promises to tasks.</summary>
public static class TaskExtensions
{
    public static Task<T> GetTask<T>(this Promise<T> promise)
    {
        TaskCompletionSource<T> source = new();
        promise.WhenSettled(() =>
        {
            if (promise.Error is not null)
                source.SetException(promise.Error);
            else
                source.SetResult(promise.Value);
        });
        return source.Task;
    }

    public static Task<bool> GetTask(this Promise promise) => promise.Then(static () => true).GetTask();
}
