namespace Backend;

/// <summary>A tree of nodes in the cloud, from the device's side: reads and writes nodes. Its fields may only be used
/// on the device's thread.</summary>
public sealed class Database
{
    private readonly Cloud _cloud;
    private readonly string _name;

    /// <summary>Writes that the cloud hasn't confirmed yet.</summary>
    private readonly List<IReadOnlyList<NodeWrite>> _unconfirmedWrites = [];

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
        Listeners = new Listeners(cloud, this, _unconfirmedWrites);
        Root = new DatabaseReference(this, []);
    }

    public DatabaseReference Root { get; }

    internal string Host { get; }

    internal Listeners Listeners { get; }

    internal Task<DataSnapshot> Read(string[] path) => _cloud.Run($"read {NodePath.Join(path)}", async () =>
        CreateSnapshot(path, await ReadAsync(path)));

    /// <summary>Reads a node. Without a network, or while progress is still being copied to the server, reads this
    /// device's copy with its own changes.</summary>
    internal Task<DataSnapshot> ReadCached(
        string[] path, IReadOnlyList<string>? excludedPaths = null, bool isCurrent = false) => _cloud.Run(
        $"read {NodePath.Join(path)}", async () =>
    {
        if (excludedPaths is not null && !_cloud.IsServer)
        {
            var value = await ReadInBackground(OfflineRule.Wait, path, excludedPaths);
            return new DataSnapshot(new(this, path), value) { ExcludedPaths = excludedPaths };
        }

        var isFresh = _cloud.NodeCache?.Has(_name, path) != true ||
            (!isCurrent && !_cloud.IsImporting && !await _cloud.IsUnreachableAsync());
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

    internal void Post(Action raise) => _cloud.PostEvent(raise);

    /// <summary>Tracks a write of an earlier run that still waits for the network. Returns false if the call isn't a
    /// write to this tree.</summary>
    internal bool Resume(Call call)
    {
        if (call.Name != $"{_name}/write" && call.Name != $"{_name}/merge")
            return false;
        TrackWriteAsync(NodeWrite.FromData(new CallData(call.Data)["writes"]), call.Answer).LogErrors();
        return true;
    }

    /// <summary>Makes a call about this tree.</summary>
    internal Task<object?> CallAsync(OfflineRule rule, string name, params ReadOnlySpan<(string, object?)> data) =>
        _cloud.CallAsync(rule, $"{_name}/{name}", CallData.CreateMap(data));

    private static CloudException CreateAbortedError() => new(CloudError.Aborted, "The transaction was aborted.");

    private async Task<bool> TrackWriteAsync(IReadOnlyList<NodeWrite> writes, Task confirmed)
    {
        _unconfirmedWrites.Add(writes);
        _cache.OnWrite(writes);
        if (!confirmed.IsCompleted && !_cloud.IsConnected)
            Listeners.AddOfflineWrites(writes);
        try
        {
            await confirmed;
            _cloud.NodeCache?.OnWritten(_name, writes);
            return true;
        }
        finally
        {
            _unconfirmedWrites.Remove(writes);
            Listeners.RemoveOfflineWrites(writes);
        }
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
            return await Listeners.ReadPagesAsync(OfflineRule.Wait, id, path, "listen");
        }
        finally
        {
            CallAsync(OfflineRule.Drop, "leave", ("id", id)).LogErrors();
        }
    }

    private DataSnapshot CreateSnapshot(string[] path, object? value) => new(new DatabaseReference(this, path), value);
}
