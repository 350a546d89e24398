/*
 * Adapts promises to the await pattern: a settled promise continues without suspending, while a
 * pending one hands its continuation to Resume, which runs it in place or posts it to the awaiting
 * context. GetResult then rethrows a rejection's error.
 */
using System.Runtime.CompilerServices;

namespace Orvo.Core;

/// <summary>Lets code await a promise.</summary>
public readonly struct PromiseAwaiter(Promise promise) : ICriticalNotifyCompletion
{
    public bool IsCompleted => !promise.IsPending;
    public void OnCompleted(Action continuation) => promise.Resume(continuation);
    public void UnsafeOnCompleted(Action continuation) => promise.Resume(continuation);
    public void GetResult() => promise.ThrowUnlessResolved();
}

public readonly struct PromiseAwaiter<T>(Promise<T> promise) : ICriticalNotifyCompletion
{
    public bool IsCompleted => !promise.IsPending;
    public void OnCompleted(Action continuation) => promise.Resume(continuation);
    public void UnsafeOnCompleted(Action continuation) => promise.Resume(continuation);
    public T GetResult() => promise.Value;
}
