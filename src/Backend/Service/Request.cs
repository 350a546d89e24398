namespace Backend;

/// <summary>A call of a device on its way through the cloud.</summary>
/// <param name="answered">Gets the completed task, on the cloud's thread.</param>
internal sealed class Request(Caller caller, string name, CallData data, Action<Request, Task<object?>> answered)
{
    private readonly TaskCompletionSource _begun = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private readonly TaskCompletionSource _ended = new(TaskCreationOptions.RunContinuationsAsynchronously);

    public Caller Caller => caller;

    public string Name => name;

    public CallData Data => data;

    /// <summary>A change that the cloud makes by itself; null for what a device asks.</summary>
    public Action? OwnChange { get; init; }

    /// <summary>How many transactions had written before this one began.</summary>
    public long WritesBefore { get; set; }

    /// <summary>Completes when it has left the queue.</summary>
    public Task Begun => _begun.Task;

    /// <summary>Completes when it was answered, or nobody waits for that any more.</summary>
    public Task Ended => _ended.Task;

    public void Begin() => _begun.TrySetResult();

    public void Answer(Task<object?> answer)
    {
        answered(this, answer);
        Drop();
    }

    public void Drop()
    {
        Begin();
        _ended.TrySetResult();
    }
}
