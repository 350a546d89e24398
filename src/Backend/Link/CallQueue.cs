namespace Backend;

/// The calls of a device that have no answer yet, in order. It belongs to the device's thread.
internal sealed class CallQueue(ILink link)
{
    private readonly SortedDictionary<long, Call> _open = [];
    private long _last;

    public bool IsConnected { get; private set; }

    public IEnumerable<Call> Open => _open.Values;

    public async Task<object?> Ask(Call call)
    {
        if (!IsConnected && call.Rule == Offline.Fails)
            throw NoNetwork();
        if (!IsConnected && call.Rule == Offline.Ends)
            return null;
        call.Id = ++_last;
        _open[call.Id] = call;
        if (IsConnected)
            link.Send(call);
        try
        {
            return await call.Answer;
        }
        finally
        {
            _open.Remove(call.Id);
        }
    }

    /// <param name="greet">Calls that go out before those that have waited.</param>
    public void Connect(Action greet)
    {
        List<Call> waiting = [.. _open.Values];
        IsConnected = true;
        greet();
        foreach (var call in waiting)
            link.Send(call);
    }

    public void Disconnect()
    {
        IsConnected = false;
        foreach (var call in _open.Values.ToList())
            if (call.Rule == Offline.Fails)
                call.Fail(NoNetwork());
            else if (call.Rule == Offline.Ends)
                call.Drop();
    }

    private static CloudException NoNetwork() => new(CloudError.Network, "A network error has occurred.");
}
