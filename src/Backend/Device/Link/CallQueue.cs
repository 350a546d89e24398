using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>The unanswered calls of a device, in order. Sends them when there is a connection. Belongs to the device's
/// thread.</summary>
/// <param name="journal">Saves the calls that outlive a restart; null if the cloud is in this process.</param>
internal sealed class CallQueue(ILink link, Journal? journal)
{
    private readonly SortedDictionary<long, Call> _unanswered = [];
    private long _lastId;

    public bool IsConnected { get; private set; }

    public IEnumerable<Call> Unanswered => _unanswered.Values;

    /// <summary>Sends a call and returns its answer. What happens without a connection depends on the call's
    /// rule.</summary>
    public async Task<object?> SendAsync(Call call)
    {
        if (!IsConnected && call.Rule == OfflineRule.Fail)
            throw CloudException.CreateNetworkError();
        if (!IsConnected && call.Rule == OfflineRule.Drop)
            return null;
        if (call.Rule == OfflineRule.Persist && call.Number == 0)
            Save([call]);
        call.Id = ++_lastId;
        _unanswered[call.Id] = call;
        if (IsConnected)
            Send(call);
        try
        {
            return await call.Answer;
        }
        finally
        {
            _unanswered.Remove(call.Id);
            if (call.Number > 0)
                journal?.Remove(call);
        }
    }

    /// <summary>Sends several calls that outlive a restart. They are saved together: all or none.</summary>
    public Task SendEachAsync(List<Call> calls)
    {
        Save(calls);
        return Task.WhenAll(calls.ConvertAll(SendAsync));
    }

    /// <param name="greet">Makes the calls that are sent before the waiting ones.</param>
    public void Connect(Action greet)
    {
        List<Call> waiting = [.. _unanswered.Values];
        IsConnected = true;
        greet();
        foreach (var call in waiting)
            Send(call);
    }

    public void Disconnect()
    {
        IsConnected = false;
        foreach (var call in _unanswered.Values.ToList())
        {
            if (call.Rule == OfflineRule.Fail)
                call.Fail(CloudException.CreateNetworkError());
            else if (call.Rule == OfflineRule.Drop)
                // The call never completes, since the code that awaits it belongs to the old connection.
                _unanswered.Remove(call.Id);
        }
    }

    /// <summary>Saves calls in the journal. If that fails, throws without a connection; with one, a warning is
    /// enough.</summary>
    private void Save(List<Call> calls)
    {
        try
        {
            journal?.Add(calls);
        }
        catch (SqliteException error) when (IsConnected)
        {
            Log.Warning($"[Cloud] The call {calls[0].Name} couldn't be saved: {error.Message}");
        }
        catch (SqliteException error)
        {
            throw new CloudException(CloudError.Unknown, $"An internal error has occurred: {error.Message}", error);
        }
    }

    private void Send(Call call)
    {
        if (call.Number > 0)
            call.LowestUnanswered = _unanswered.Values.First(static c => c.Number > 0).Number;
        link.Send(call);
    }
}
