namespace Backend;

/// <summary>A device's <see cref="Call"/> in the queue of the cloud.</summary>
/// <param name="onAnswered">Called with the completed task, on the cloud's thread.</param>
internal sealed class Request(Caller caller, string name, CallData data, Action<Request, Task<object?>> onAnswered)
{
    private readonly TaskCompletionSource _begun = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly TaskCompletionSource _released = new(TaskCreationOptions.RunContinuationsAsynchronously);

    public Caller Caller => caller;

    public string Name => name;

    public CallData Data => data;

    /// <summary>A change that the cloud makes itself; null for a device's call.</summary>
    public Action? InternalChange { get; init; }

    /// <summary>The number of write transactions before this call, which shows whether it has written.</summary>
    public long WriteCountBefore { get; set; }

    /// <summary>Completes when the call has begun to run, or was dropped.</summary>
    public Task Begun => _begun.Task;

    /// <summary>Completes when the device's next call may run, or this one was dropped.</summary>
    public Task Released => _released.Task;

    public void MarkBegun() => _begun.TrySetResult();

    public void MarkReleased()
    {
        MarkBegun();
        _released.TrySetResult();
    }

    public void Answer(Task<object?> answer) => onAnswered(this, answer);
}
