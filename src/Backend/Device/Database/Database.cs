using System.Collections.Concurrent;

namespace Backend;

/// <summary>A tree of nodes in the cloud, from the device's side: reads and writes nodes, and listens for changes. All
/// fields except the table of handlers may only be used on the device's thread.</summary>
public sealed class Database
{
    private readonly Cloud _cloud;
    private readonly string _name;
    private readonly SortedDictionary<long, Listener> _listenersById = [];
    private readonly ConcurrentDictionary<(string Event, string Path, Delegate Handler), Listener>
        _listenersByHandler = [];

    /// <summary>Changes of nodes whose first pages are still being read, by the listener's id.</summary>
    private readonly Dictionary<long, EarlyChanges> _earlyChanges = [];

    /// <summary>The number of connections so far. A change shows that the current one is new.</summary>
    private int _connectionCount;

    /// <summary>Writes that the cloud hasn't confirmed yet.</summary>
    private readonly List<IReadOnlyList<NodeWrite>> _unconfirmedWrites = [];

    /// <summary>The unconfirmed writes that wait for the network. This device's listeners already see them.</summary>
    private readonly List<IReadOnlyList<NodeWrite>> _offlineWrites = [];

    private readonly NodeCacheReader _cache;

    /// <summary>Held during a transaction, so that those of this device run one by one, since simultaneous ones would
    /// make each other repeat.</summary>
    private readonly SemaphoreSlim _transactionLock = new(1);

    /// <param name="name">The tree's name in the cloud.</param>
    /// <param name="host">The host in the URLs of the tree's nodes.</param>
    internal Database(Cloud cloud, string name, string host)
    {
        (_cloud, _name, Host) = (cloud, name, host);
        _cache = new NodeCacheReader(cloud, name, _unconfirmedWrites);
        Root = new DatabaseReference(this, []);
    }

    public DatabaseReference Root { get; }

    internal string Host { get; }

    internal Task<DataSnapshot> Read(string[] path) => _cloud.Run($"read {NodePath.Join(path)}", async () =>
        CreateSnapshot(path, await ReadAsync(path)));

    /// <summary>Reads a node. Without a network, or while progress is still being copied to the server, reads this
    /// device's copy with its own changes.</summary>
    internal Task<DataSnapshot> ReadCached(string[] path, IReadOnlyList<string>? excludedPaths = null) => _cloud.Run(
        $"read {NodePath.Join(path)}", async () =>
    {
        if (excludedPaths is not null && !_cloud.IsServer)
        {
            var value = await ReadInBackground(OfflineRule.Wait, path, excludedPaths);
            return new DataSnapshot(new(this, path), value) { ExcludedPaths = excludedPaths };
        }

        var isFresh = _cloud.NodeCache?.Has(_name, path) != true ||
            (!_cloud.IsImporting && !await _cloud.IsUnreachableAsync());
        if (isFresh && await UpdateCache(path) is { IsCached: false, Value: var wholeValue })
            return CreateSnapshot(path, wholeValue);
        var (isRead, cachedValue) = await _cache.TryReadAsync(path, excludedPaths);
        return isRead ? new DataSnapshot(new(this, path), cachedValue, isFresh) { ExcludedPaths = excludedPaths ?? [] }
            // If the user has signed out meanwhile, the copy is gone.
            : CreateSnapshot(path, (await UpdateCache(path)).Value);
    });

    /// <summary>Reads a node with a reader. If the cloud is a server, reads this device's copy, which must be current
    /// already.</summary>
    internal async Task<object?> ReadCached(string[] path, Func<INodeReader> newReader)
    {
        if (!_cloud.IsServer)
        {
            return await _cloud.Run(
                $"read {NodePath.Join(path)}", () => ReadInBackground(OfflineRule.Wait, path, newReader: newReader));
        }

        var (isRead, value) = await _cloud.Run(null, () => _cache.TryReadAsync(path, newReader: newReader));
        return isRead ? value : (await ReadCached(path)).ReadWith(newReader());
    }

    /// <summary>Begins a read in the background, for a later read with the same arguments.</summary>
    internal void ReadAhead(
        string[] path, IReadOnlyList<string>? excludedPaths = null, Func<INodeReader>? newReader = null)
    {
        _cloud.Run(null, () =>
        {
            if (!_cloud.IsServer)
                return ReadInBackground(OfflineRule.Drop, path, excludedPaths, newReader, isUnclaimed: true);
            _cache.ReadAhead(path, excludedPaths, newReader);
            return Task.FromResult<object?>(null);
        }).LogErrors();
    }

    /// <summary>Updates this device's copy of a node, once there is a network and all writes have arrived. Returns
    /// whether it has changed.</summary>
    internal Task<bool> Refresh(string[] path) => _cloud.Run(null, async () => (await UpdateCache(path)).HasChanged);

    /// <summary>Writes nodes in one transaction. If they are too long for a single call to a server, there are
    /// several.</summary>
    internal Task Write(IReadOnlyList<NodeWrite> writes, bool asOperator = false) => _cloud.Run(
        $"write {string.Join(", ", writes.Select(static w => NodePath.Join(w.Path)))}",
        () => TrackWriteAsync(writes, _cloud.CallEachAsync(
            $"{_name}/{(asOperator ? "publish" : "write")}",
            (_cloud.IsServer ? NodeChunks.Split(writes) : [[.. writes]]).Select(
                static group => CallData.CreateMap(("writes", NodeWrite.ToData(group)))))));

    /// <summary>Writes changes entry by entry. The cloud skips the entries that another device has changed since,
    /// unless the claim node still contains this claim.</summary>
    internal Task Merge(IReadOnlyList<NodeChange> changes, string[] claimNode, string claim) => changes.Count == 0
        ? Task.CompletedTask
        : _cloud.Run(
            $"write {string.Join(", ", changes.Select(static c => NodePath.Join(c.Path)))}",
            () => TrackWriteAsync(
                [.. changes.Select(static c => new NodeWrite(c.Path, c.Value))],
                _cloud.CallEachAsync(
                    $"{_name}/merge",
                    (_cloud.IsServer ? NodeChunks.Split(changes) : [[.. changes]]).Select(group => CallData.CreateMap(
                        ("writes", NodeChange.ToData(group)), ("claimNode", NodePath.Join(claimNode)),
                        ("claim", claim))))));

    /// <summary>Writes nodes in one transaction if a node still has the expected value. Throws otherwise.</summary>
    internal Task WriteIf(string[] path, object? expected, IReadOnlyList<NodeWrite> writes) => _cloud.Run(
        $"transaction {NodePath.Join(path)}", async () =>
        {
            CallData answer = new(await CallAsync(
                OfflineRule.Persist, "replace", ("path", NodePath.Join(path)), ("known", expected),
                ("writes", NodeWrite.ToData(writes))));
            return answer["isOther"] is null ? true : throw CreateAbortedError();
        });

    /// <summary>Changes a node with a function, which is called again if the node has changed meanwhile.</summary>
    internal Task<DataSnapshot> RunTransaction(string[] path, Func<object?, TransactionResult> change) => _cloud.Run(
        $"transaction {NodePath.Join(path)}", async () =>
        {
            await _transactionLock.WaitAsync();
            try
            {
                var at = NodePath.Join(path);
                var current = await CallAsync(OfflineRule.Wait, "read", ("path", at));
                while (true)
                {
                    var result = change(Tree.Copy(current));
                    if (result.IsAborted)
                        throw CreateAbortedError();
                    var value = Tree.Normalise(result.Value);
                    CallData answer = new(
                        await CallAsync(
                            OfflineRule.Persist, "replace", ("path", at), ("known", current), ("value", value)));
                    if (answer["isOther"] is null)
                        return CreateSnapshot(path, value);
                    current = answer["present"];
                }
            }
            finally
            {
                _transactionLock.Release();
            }
        });

    /// <summary>Adds a listener. One that was added before with the same handler, node and event is replaced.</summary>
    internal void AddListener(string eventName, Delegate handler, Listener listener)
    {
        RemoveListener(eventName, handler, listener.Path);
        _listenersByHandler[(eventName, NodePath.Join(listener.Path), handler)] = listener;
        _cloud.Run($"listen {NodePath.Join(listener.Path)}", async () =>
        {
            if (listener.IsRemoved)
                return false;
            listener.Id = _cloud.NextId();
            var stored = await ReadPagesAsync(OfflineRule.Wait, listener.Id, listener.Path, "listen");
            if (listener.IsRemoved)
                return false;
            _listenersById[listener.Id] = listener;
            listener.SetFirstValue(stored, _offlineWrites);
            return true;
        }).ContinueWith(
            failed => listener.Fail(failed.Exception?.InnerException), TaskContinuationOptions.OnlyOnFaulted);
    }

    /// <summary>Removes a listener. Does nothing if there is none.</summary>
    internal void RemoveListener(string eventName, Delegate handler, string[] path)
    {
        if (!_listenersByHandler.TryRemove((eventName, NodePath.Join(path), handler), out var listener))
            return;
        listener.IsRemoved = true;
        _cloud.Run(null, () =>
        {
            _listenersById.Remove(listener.Id);
            return CallAsync(OfflineRule.Drop, "leave", ("id", listener.Id));
        });
    }

    internal void Post(Action raise) => _cloud.PostEvent(raise);

    /// <summary>Registers all listeners again after the device has reconnected.</summary>
    internal void OnConnected()
    {
        _connectionCount++;
        foreach (var listener in _listenersById.Values.ToList())
            ReloadAsync(listener, "listen").LogErrors();
    }

    /// <summary>Shows listeners all unconfirmed writes, which wait for the network from now on.</summary>
    internal void OnDisconnected()
    {
        _offlineWrites.Clear();
        _offlineWrites.AddRange(_unconfirmedWrites);
        UpdateListeners(_listenersById.Values);
    }

    /// <summary>Applies changes of the cloud to a listener's node. Returns false if this tree has no such
    /// listener.</summary>
    internal bool OnChanged(long id, object? writes)
    {
        if (_earlyChanges.TryGetValue(id, out var earlyChanges))
        {
            earlyChanges.Writes.AddRange(NodeWrite.FromData(writes));
            return true;
        }

        if (!_listenersById.TryGetValue(id, out var listener))
            return false;
        listener.Update(Tree.Apply(listener.CloudValue, [], NodeWrite.FromData(writes)), _offlineWrites);
        return true;
    }

    /// <summary>Reads a listener's node again, after the cloud has missed changes. Returns false if this tree has no
    /// such listener.</summary>
    internal bool OnMissed(long id)
    {
        if (_earlyChanges.TryGetValue(id, out var earlyChanges))
            earlyChanges.HasMissed = true;
        else if (_listenersById.TryGetValue(id, out var listener))
            ReloadAsync(listener, "page").LogErrors();
        else
            return false;
        return true;
    }

    /// <summary>Ends a listener whose node the user may no longer read. Returns false if this tree has no such
    /// listener.</summary>
    internal bool OnRefused(long id, CloudException error)
    {
        if (!_listenersById.Remove(id, out var listener))
            return false;
        listener.Fail(error);
        return true;
    }

    /// <summary>Tracks a write of an earlier run that still waits for the network. Returns false if the call isn't a
    /// write to this tree.</summary>
    internal bool Resume(Call call)
    {
        if (call.Name != $"{_name}/write" && call.Name != $"{_name}/merge")
            return false;
        TrackWriteAsync(NodeWrite.FromData(new CallData(call.Data)["writes"]), call.Answer).LogErrors();
        return true;
    }

    private static CloudException CreateAbortedError() => new(CloudError.Aborted, "The transaction was aborted.");

    private async Task<bool> TrackWriteAsync(IReadOnlyList<NodeWrite> writes, Task confirmed)
    {
        _unconfirmedWrites.Add(writes);
        _cache.OnWrite(writes);
        if (!confirmed.IsCompleted && !_cloud.IsConnected)
        {
            _offlineWrites.Add(writes);
            UpdateListeners(ListenersOf(writes));
        }

        try
        {
            await confirmed;
            _cloud.NodeCache?.OnWritten(_name, writes);
            return true;
        }
        finally
        {
            _unconfirmedWrites.Remove(writes);
            if (_offlineWrites.Remove(writes))
                UpdateListeners(ListenersOf(writes));
        }
    }

    /// <summary>Returns the listeners that these writes concern. After weeks without a network, there may be thousands
    /// of writes.</summary>
    private IEnumerable<Listener> ListenersOf(IReadOnlyList<NodeWrite> writes) =>
        _listenersById.Values.Where(listener => writes.Any(write => NodePath.Overlap(write.Path, listener.Path)));

    private void UpdateListeners(IEnumerable<Listener> listeners)
    {
        foreach (var listener in listeners)
            listener.Update(listener.CloudValue, _offlineWrites);
    }

    /// <summary>Updates this device's copy of a node from the cloud, which sends only the differences. If there was no
    /// copy, reads and returns the whole value.</summary>
    private async Task<(object? Value, bool IsCached, bool HasChanged)> UpdateCache(string[] path)
    {
        // This device's own writes are confirmed before the answer, since calls are answered in order.
        if (await _cache.UpdateAsync(path) is { } hasChanged)
            return (null, true, hasChanged);
        var stored = await ReadAsync(path);
        return (stored, false, _cloud.NodeCache?.Store(_name, path, stored) == true);
    }

    /// <summary>Reads a node in the background, from a cloud in this process.</summary>
    private Task<object?> ReadInBackground(
        OfflineRule rule, string[] path, IReadOnlyList<string>? excludedPaths = null,
        Func<INodeReader>? newReader = null, bool isUnclaimed = false) =>
        CallAsync(rule, "readInBackground",
            ("query", new BackgroundQuery(NodePath.Join(path), string.Join('\n', excludedPaths ?? []), newReader)),
            ("isUnclaimed", isUnclaimed ? true : null));

    /// <summary>Reads the whole value of a node from the cloud, in several pages if it is large.</summary>
    private async Task<object?> ReadAsync(string[] path)
    {
        CallData page = new(await CallAsync(OfflineRule.Wait, "page", ("path", NodePath.Join(path))));
        // A larger node comes as rows, even if they fit into one page.
        if (page["rows"] is null)
            return page["value"];
        // Listen while reading several pages, since other devices may write in between.
        var id = _cloud.NextId();
        try
        {
            return await ReadPagesAsync(OfflineRule.Wait, id, path, "listen");
        }
        finally
        {
            CallAsync(OfflineRule.Drop, "leave", ("id", id)).LogErrors();
        }
    }

    private async Task ReloadAsync(Listener listener, string call)
    {
        try
        {
            listener.Update(await ReadPagesAsync(OfflineRule.Drop, listener.Id, listener.Path, call), _offlineWrites);
        }
        catch (CloudException error) when (error.Code == CloudError.Network)
        {
            // The next connection reads it again.
        }
        catch (CloudException error)
        {
            _listenersById.Remove(listener.Id);
            listener.Fail(error);
        }
    }

    /// <summary>Reads a node page by page, and applies the changes that arrive meanwhile.</summary>
    /// <param name="id">The listener's id.</param>
    /// <param name="call">The call that returns the first page: "listen" or "page".</param>
    private async Task<object?> ReadPagesAsync(OfflineRule rule, long id, string[] path, string call)
    {
        var at = NodePath.Join(path);
        while (true)
        {
            var earlyChanges = _earlyChanges[id] = new EarlyChanges();
            try
            {
                var page = await AskForPageAsync(call, "");
                var connectionNumber = _connectionCount;
                var value = page["value"];
                if (page["rows"] is not null)
                {
                    RowTreeBuilder rows = new();
                    rows.Add(page["rows"]);
                    while (page["isLast"] is null && connectionNumber == _connectionCount)
                    {
                        page = await AskForPageAsync("page", page.GetText("after"));
                        rows.Add(page["rows"]);
                    }

                    value = rows.Value.Count == 0 ? null : rows.Value;
                }

                if (connectionNumber == _connectionCount && !earlyChanges.HasMissed)
                    return Tree.Apply(value, [], earlyChanges.Writes);
                // A new connection doesn't know the listener yet.
                call = connectionNumber == _connectionCount ? "page" : "listen";
            }
            finally
            {
                if (_earlyChanges.GetValueOrDefault(id) == earlyChanges)
                    _earlyChanges.Remove(id);
            }
        }

        // The answer is null if the connection was lost.
        async Task<CallData> AskForPageAsync(string name, string after) => new(
            await CallAsync(rule, name, ("id", id), ("path", at), ("after", after))
                ?? throw CallQueue.CreateNetworkError());
    }

    private Task<object?> CallAsync(OfflineRule rule, string name, params ReadOnlySpan<(string, object?)> data) =>
        _cloud.CallAsync(rule, $"{_name}/{name}", CallData.CreateMap(data));

    private DataSnapshot CreateSnapshot(string[] path, object? value) => new(new DatabaseReference(this, path), value);

    /// <summary>The changes of a node that arrived while its pages were being read.</summary>
    private sealed class EarlyChanges
    {
        public List<NodeWrite> Writes { get; } = [];

        public bool HasMissed { get; set; }
    }
}
