namespace Backend;

/// <summary>The functions that answer the devices' calls, by name. Counts for the quotas what the calls use, and
/// carries out each saved change only once.</summary>
internal sealed class CallHandlers(CloudCore cloud)
{
    private readonly Dictionary<string, Func<Caller, CallData, Task<object?>>> _calls = [];
    private readonly Dictionary<string, Func<Caller, CallData, object?>> _changes = [];
    private readonly HashSet<string> _concurrentCalls = [];

    /// <summary>Registers a call. Its function has to check the caller's rights.</summary>
    public void Add(string name, Func<Caller, CallData, object?> handler) =>
        AddAsync(name, (caller, data) => Task.FromResult(handler(caller, data)));

    /// <summary>Registers an asynchronous call. Calls of other devices are answered meanwhile.</summary>
    /// <param name="isConcurrent">Whether the device's next calls run at the same time, without waiting for this
    /// one.</param>
    public void AddAsync(string name, Func<Caller, CallData, Task<object?>> handler, bool isConcurrent = false)
    {
        _calls.Add(name, handler);
        if (isConcurrent)
            _concurrentCalls.Add(name);
    }

    /// <summary>Registers a call that changes nodes in one transaction. It is carried out once, however often it is
    /// repeated. Its answer is null, or says why nothing was changed.</summary>
    public void AddChange(string name, Func<Caller, CallData, object?> handler) => _changes.Add(name, handler);

    public bool IsChange(Request request) => request.InternalChange is not null || _changes.ContainsKey(request.Name);

    public bool IsConcurrent(Request request) => _concurrentCalls.Contains(request.Name);

    /// <summary>Runs a call that isn't a change, and returns its answer.</summary>
    public async Task<object?> AnswerAsync(Request request)
    {
        cloud.DiskQuota.CountRead(request.Caller, request.Data);
        return _calls.TryGetValue(request.Name, out var answer)
            ? await answer(request.Caller, request.Data)
            : throw new CloudException(CloudError.NotFound, $"There is no function \"{request.Name}\".");
    }

    /// <summary>Runs a change inside a commit. Throws if the day's quota is used up, so that the device tries again
    /// later.</summary>
    public object? Change(Request request)
    {
        var (caller, call) = (request.Caller, request.Data);
        if (request.InternalChange is { } change)
        {
            change();
            return null;
        }

        // Twice the length, since the commit log contains the values as well.
        var hasQuota = cloud.DiskQuota.HasLeft(caller, 2L * call.Length);
        // Drop records over the quota: the device would repeat them, and all its other calls would wait. Not even their
        // numbers are stored, since nothing would count them.
        if (!hasQuota && request.Name == RecordStore.AddCallName)
            return null;
        if (!cloud.CompletedCalls.TryAdd(caller, call))
            return null;
        if (!hasQuota)
            throw DiskQuota.ExceededError;
        var pathLengthBefore = cloud.Nodes.WrittenPathLength;
        var answer = cloud.Nodes.RunLimited(
            cloud.Options.MaxValuesPerCall, () => _changes[request.Name](caller, call));
        if (answer is not null && call.CallNumber > 0)
            cloud.CompletedCalls.Remove(caller.JournalId, call.CallNumber);
        if (answer == Dispatcher.Unfinished)
        {
            // The change goes on in a later call of its handler, which counts the same bytes again.
            cloud.DiskQuota.Refund();
            return answer;
        }

        cloud.DiskQuota.Count(caller, 2L * call.Length + cloud.Nodes.WrittenPathLength - pathLengthBefore);
        return answer;
    }
}
