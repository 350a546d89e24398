using System.Collections.Concurrent;

namespace Backend;

/// <summary>One tree of nodes, with those who listen to it here. All state but the table of handlers belongs to the
/// device's thread.</summary>
public sealed class Database
{
    private readonly Cloud _cloud;
    private readonly string _name;
    private readonly SortedDictionary<long, Listener> _listeners = [];
    private readonly ConcurrentDictionary<(string Event, string Path, Delegate Handler), Listener> _byHandler = [];

    /// <summary>What was told of nodes that are still being read, by the listener's id.</summary>
    private readonly Dictionary<long, EarlyNews> _early = [];

    /// <summary>How often the cloud was reached.</summary>
    private int _connections;

    /// <summary>Writes that the cloud has not confirmed yet.</summary>
    private readonly List<IReadOnlyList<NodeWrite>> _open = [];

    /// <summary>Those among them that wait for the network: this device sees them already.</summary>
    private readonly List<IReadOnlyList<NodeWrite>> _waiting = [];

    private readonly KeptReadings _kept;

    /// <summary>Transactions of one device would only disturb each other.</summary>
    private readonly SemaphoreSlim _transaction = new(1);

    /// <param name="name">What the cloud calls it.</param>
    /// <param name="host">What addresses call it.</param>
    internal Database(Cloud cloud, string name, string host)
    {
        (_cloud, _name, Host) = (cloud, name, host);
        _kept = new KeptReadings(cloud, name, _open);
        Root = new DatabaseReference(this, []);
    }

    public DatabaseReference Root { get; }

    internal string Host { get; }

    internal Task<DataSnapshot> Read(string[] path) => _cloud.Run($"read {NodePath.Join(path)}", async () =>
        Snapshot(path, await ReadAsync(path)));

    /// <summary>Without a network, or while years are on their way to the server, what this device has known last, with
    /// what it has changed since.</summary>
    internal Task<DataSnapshot> ReadKnown(string[] path, IReadOnlyList<string>? later = null) => _cloud.Run(
        $"read {NodePath.Join(path)}", async () =>
    {
        if (later is not null && !_cloud.IsServer)
            return new DataSnapshot(new(this, path), await AskForRest(Offline.Waits, path, later)) { LeftOut = later };
        var isFresh = _cloud.KeptNodes?.Has(_name, path) != true ||
            !_cloud.IsBringing && !await _cloud.IsCutOffAsync();
        if (isFresh && await ReadAndKeep(path) is { IsKept: false, Value: var value })
            return Snapshot(path, value);
        var (isRead, rest) = await _kept.TryReadAsync(path, later);
        return isRead ? new DataSnapshot(new(this, path), rest, isFresh) { LeftOut = later ?? [] }
            // Whoever has signed out meanwhile has left nothing here.
            : Snapshot(path, (await ReadAndKeep(path)).Value);
    });

    /// <summary>On a server, as this device knows it: whoever wants more than that has asked for the nodes above
    /// before.</summary>
    internal async Task<object?> ReadKnown(string[] path, Func<INodeReader> newReader)
    {
        if (!_cloud.IsServer)
            return await _cloud.Run(
                $"read {NodePath.Join(path)}", () => AskForRest(Offline.Waits, path, newReader: newReader));
        var (isRead, value) = await _cloud.Run(null, () => _kept.TryReadAsync(path, newReader: newReader));
        return isRead ? value : (await ReadKnown(path)).ReadBy(newReader());
    }

    /// <summary>Begins to read what will be asked for with the same words soon.</summary>
    internal void ReadAhead(string[] path, IReadOnlyList<string>? later = null, Func<INodeReader>? newReader = null)
    {
        _cloud.Run(null, () =>
        {
            if (!_cloud.IsServer)
                return AskForRest(Offline.Ends, path, later, newReader, isAhead: true);
            _kept.ReadAhead(path, later, newReader);
            return Task.FromResult<object?>(null);
        }).LogErrors();
    }

    /// <summary>Completes when there is a network and everything is written. True if the node holds something else than
    /// this device knew.</summary>
    internal Task<bool> Refresh(string[] path) => _cloud.Run(null, async () => (await ReadAndKeep(path)).IsOther);

    /// <summary>All or nothing, unless that is so long that a server gets it in several calls.</summary>
    internal Task Write(IReadOnlyList<NodeWrite> writes, bool asOperator = false) => _cloud.Run(
        $"write {string.Join(", ", writes.Select(static w => NodePath.Join(w.Path)))}",
        () => WriteAsync(writes, _cloud.AskEach(
            $"{_name}/{(asOperator ? "publish" : "write")}",
            (_cloud.IsServer ? NodePieces.Of(writes) : [[.. writes]]).Select(
                static some => CallData.Of(("writes", NodeWrite.ToData(some)))))));

    /// <summary>Each entry for itself: the cloud leaves out what somebody else has changed since.</summary>
    internal Task Merge(IReadOnlyList<NodeChange> changes, string[] claimNode, string claim) => changes.Count == 0
        ? Task.CompletedTask
        : _cloud.Run(
            $"write {string.Join(", ", changes.Select(static c => NodePath.Join(c.Path)))}",
            () => WriteAsync(
                [.. changes.Select(static c => new NodeWrite(c.Path, c.Value))],
                _cloud.AskEach(
                    $"{_name}/merge",
                    (_cloud.IsServer ? NodePieces.Of(changes) : [[.. changes]]).Select(some => CallData.Of(
                        ("writes", NodeChange.ToData(some)), ("claimNode", NodePath.Join(claimNode)),
                        ("claim", claim))))));

    /// <summary>All or nothing, and nothing if the node holds another value than the known one.</summary>
    internal Task WriteIf(string[] path, object? known, IReadOnlyList<NodeWrite> writes) => _cloud.Run(
        $"transaction {NodePath.Join(path)}", async () =>
        {
            CallData answer = new(await Ask(
                Offline.Lasts, "replace", ("path", NodePath.Join(path)), ("known", known),
                ("writes", NodeWrite.ToData(writes))));
            return answer["isOther"] is null ? true : throw Aborted();
        });

    /// <summary>The function is asked again if the node has changed meanwhile.</summary>
    internal Task<DataSnapshot> Change(string[] path, Func<object?, TransactionResult> change) => _cloud.Run(
        $"transaction {NodePath.Join(path)}", async () =>
        {
            await _transaction.WaitAsync();
            try
            {
                var at = NodePath.Join(path);
                var known = await Ask(Offline.Waits, "read", ("path", at));
                while (true)
                {
                    var result = change(Tree.Copy(known));
                    if (result.IsAborted)
                        throw Aborted();
                    var value = Tree.Normalise(result.Value);
                    CallData answer = new(
                        await Ask(Offline.Lasts, "replace", ("path", at), ("known", known), ("value", value)));
                    if (answer["isOther"] is null)
                        return Snapshot(path, value);
                    known = answer["present"];
                }
            }
            finally
            {
                _transaction.Release();
            }
        });

    /// <summary>A handler is heard once for each node and event, however often it is added.</summary>
    internal void Add(string what, Delegate handler, Listener listener)
    {
        Remove(what, handler, listener.Path);
        _byHandler[(what, NodePath.Join(listener.Path), handler)] = listener;
        _cloud.Run($"listen {NodePath.Join(listener.Path)}", async () =>
        {
            if (listener.IsRemoved)
                return false;
            listener.Id = _cloud.NextId();
            var stored = await ReadPagesAsync(Offline.Waits, listener.Id, listener.Path, "listen");
            if (listener.IsRemoved)
                return false;
            _listeners[listener.Id] = listener;
            listener.Begin(stored, _waiting);
            return true;
        }).ContinueWith(
            failed => listener.Fail(failed.Exception?.InnerException), TaskContinuationOptions.OnlyOnFaulted);
    }

    /// <summary>Removing what was never added does nothing.</summary>
    internal void Remove(string what, Delegate handler, string[] path)
    {
        if (!_byHandler.TryRemove((what, NodePath.Join(path), handler), out var listener))
            return;
        listener.IsRemoved = true;
        _cloud.Run(null, () =>
        {
            _listeners.Remove(listener.Id);
            return Ask(Offline.Ends, "leave", ("id", listener.Id));
        });
    }

    internal void Post(Action raise) => _cloud.Post(raise);

    /// <summary>The cloud knows nothing of this device yet.</summary>
    internal void Connect()
    {
        _connections++;
        foreach (var listener in _listeners.Values.ToList())
            ReadAnewAsync(listener, "listen").LogErrors();
    }

    /// <summary>What is on its way will arrive, but nobody knows when.</summary>
    internal void Disconnect()
    {
        _waiting.Clear();
        _waiting.AddRange(_open);
        Show(_listeners.Values);
    }

    /// <summary>Somebody has changed what a listener here hears, perhaps this device.</summary>
    internal bool Hear(long id, object? writes)
    {
        if (_early.TryGetValue(id, out var early))
        {
            early.Writes.AddRange(NodeWrite.FromData(writes));
            return true;
        }

        if (!_listeners.TryGetValue(id, out var listener))
            return false;
        listener.Hear(Tree.After(listener.Stored, [], NodeWrite.FromData(writes)), _waiting);
        return true;
    }

    /// <summary>More has happened than the cloud can tell.</summary>
    internal bool Miss(long id)
    {
        if (_early.TryGetValue(id, out var early))
            early.HasMissed = true;
        else if (_listeners.TryGetValue(id, out var listener))
            ReadAnewAsync(listener, "page").LogErrors();
        else
            return false;
        return true;
    }

    /// <summary>It may no longer be told.</summary>
    internal bool Refuse(long id, CloudException error)
    {
        if (!_listeners.Remove(id, out var listener))
            return false;
        listener.Fail(error);
        return true;
    }

    /// <summary>What has been waiting since an earlier run.</summary>
    internal bool Resume(Call call)
    {
        if (call.Name != $"{_name}/write" && call.Name != $"{_name}/merge")
            return false;
        WriteAsync(NodeWrite.FromData(new CallData(call.Data)["writes"]), call.Answer).LogErrors();
        return true;
    }

    private static CloudException Aborted() => new(CloudError.Aborted, "The transaction was aborted.");

    private async Task<bool> WriteAsync(IReadOnlyList<NodeWrite> writes, Task confirmed)
    {
        _open.Add(writes);
        _kept.Hear(writes);
        if (!confirmed.IsCompleted && !_cloud.IsConnected)
        {
            _waiting.Add(writes);
            Show(HearersOf(writes));
        }

        try
        {
            await confirmed;
            _cloud.KeptNodes?.Follow(_name, writes);
            return true;
        }
        finally
        {
            _open.Remove(writes);
            if (_waiting.Remove(writes))
                Show(HearersOf(writes));
        }
    }

    /// <summary>Somebody without a network for weeks has thousands of writes waiting, which few listen to.</summary>
    private IEnumerable<Listener> HearersOf(IReadOnlyList<NodeWrite> writes) =>
        _listeners.Values.Where(listener => writes.Any(write => NodePath.Touch(write.Path, listener.Path)));

    private void Show(IEnumerable<Listener> listeners)
    {
        foreach (var listener in listeners)
            listener.Hear(listener.Stored, _waiting);
    }

    /// <summary>Afterwards this device keeps what the server has, and only what differs has travelled. If it can't keep
    /// it, or had nothing, there is the value.</summary>
    private async Task<(object? Value, bool IsKept, bool IsOther)> ReadAndKeep(string[] path)
    {
        // What has waited for the network is known here once it has arrived there.
        if (_open.Find(writes => writes.Any(write => NodePath.Touch(write.Path, path))) is [var first, ..])
            await Ask(Offline.Waits, "read", ("path", NodePath.Join(first.Path)));
        if (await _kept.CatchUpAsync(path) is { } isOther)
            return (null, true, isOther);
        var stored = await ReadAsync(path);
        return (stored, false, _cloud.KeptNodes?.Keep(_name, path, stored) == true);
    }

    /// <summary>Of a cloud in this process.</summary>
    private Task<object?> AskForRest(
        Offline rule, string[] path, IReadOnlyList<string>? later = null, Func<INodeReader>? newReader = null,
        bool isAhead = false) =>
        Ask(rule, "rest",
            ("query", new RestQuery(NodePath.Join(path), string.Join('\n', later ?? []), newReader)),
            ("isAhead", isAhead ? true : null));

    private async Task<object?> ReadAsync(string[] path)
    {
        CallData page = new(await Ask(Offline.Waits, "page", ("path", NodePath.Join(path))));
        if (page["isLast"] is not null)
            return page["value"];
        // Others may write between two pages.
        var id = _cloud.NextId();
        try
        {
            return await ReadPagesAsync(Offline.Waits, id, path, "listen");
        }
        finally
        {
            Ask(Offline.Ends, "leave", ("id", id)).LogErrors();
        }
    }

    private async Task ReadAnewAsync(Listener listener, string call)
    {
        try
        {
            listener.Hear(await ReadPagesAsync(Offline.Ends, listener.Id, listener.Path, call), _waiting);
        }
        catch (CloudException error) when (error.Code == CloudError.Network)
        {
            // The next connection begins anew.
        }
        catch (CloudException error)
        {
            _listeners.Remove(listener.Id);
            listener.Fail(error);
        }
    }

    /// <summary>All that a node holds, with what is told while its pages come.</summary>
    /// <param name="id">Of whoever listens to it.</param>
    /// <param name="call">Gives the first page.</param>
    private async Task<object?> ReadPagesAsync(Offline rule, long id, string[] path, string call)
    {
        var at = NodePath.Join(path);
        while (true)
        {
            var early = _early[id] = new EarlyNews();
            try
            {
                var page = await AskForPageAsync(call, "");
                var connection = _connections;
                var value = page["value"];
                if (page["isLast"] is null)
                {
                    NodeRows rows = new();
                    rows.Add(page["rows"]);
                    while (page["isLast"] is null && connection == _connections)
                    {
                        page = await AskForPageAsync("page", page.Text("after"));
                        rows.Add(page["rows"]);
                    }

                    value = rows.Value.Count == 0 ? null : rows.Value;
                }

                if (connection == _connections && !early.HasMissed)
                    return Tree.After(value, [], early.Writes);
                // A new connection knows nothing of it.
                call = connection == _connections ? "page" : "listen";
            }
            finally
            {
                if (_early.GetValueOrDefault(id) == early)
                    _early.Remove(id);
            }
        }

        // Where the cloud is gone, nobody wants to know any more what it would have been told.
        async Task<CallData> AskForPageAsync(string name, string after) => new(
            await Ask(rule, name, ("id", id), ("path", at), ("after", after)) ?? throw CallQueue.NoNetwork());
    }

    private Task<object?> Ask(Offline rule, string name, params ReadOnlySpan<(string, object?)> data) =>
        _cloud.Ask(rule, $"{_name}/{name}", CallData.Of(data));

    private DataSnapshot Snapshot(string[] path, object? value) => new(new DatabaseReference(this, path), value);

    private sealed class EarlyNews
    {
        public List<NodeWrite> Writes { get; } = [];

        public bool HasMissed { get; set; }
    }
}
