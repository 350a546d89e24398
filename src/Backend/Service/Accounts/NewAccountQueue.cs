namespace Backend;

/// <summary>Lets calls for new accounts and passwords wait while their network address has used up its quota. Each
/// connection waits for one account at a time, so a newcomer is admitted soon even if another device there creates
/// accounts without end.</summary>
internal sealed class NewAccountQueue(DiskQuota quota)
{
    private static readonly TimeSpan PollInterval = TimeSpan.FromMilliseconds(20);

    /// <summary>The call that waits last, by network address.</summary>
    private readonly Dictionary<string, Task> _lastCalls = [];

    /// <summary>Completes when the caller may create an account, or has disconnected.</summary>
    public async Task WaitAsync(Caller caller)
    {
        var address = caller.NetworkAddress;
        var previousCall = _lastCalls.GetValueOrDefault(address);
        if (previousCall is null && quota.HasLeftForAccount(caller))
            return;
        // The next call continues only after this one has created its account.
        TaskCompletionSource admitted = new(TaskCreationOptions.RunContinuationsAsynchronously);
        _lastCalls[address] = admitted.Task;
        await (previousCall ?? Task.CompletedTask);
        while (!quota.HasLeftForAccount(caller) && !caller.IsDisconnected)
            await Task.Delay(PollInterval);
        if (_lastCalls[address] == admitted.Task)
            _lastCalls.Remove(address);
        admitted.SetResult();
    }
}
