using System.Text;

namespace Backend;

/// <summary>A tree of nodes, from the cloud's side: answers the calls of <see cref="Backend.Database"/>, and notifies
/// the devices that listen for changes.</summary>
internal sealed class NodeTree
{
    /// <summary>In how many places nodes of a deleted user are searched for at once.</summary>
    private const int MaxSearchedPaths = 20;

    private readonly CloudCore _cloud;
    private readonly AccessRules _access;
    private readonly TreeSubscriptions _subscriptions;

    /// <summary>Background reads that are running, or whose result no device has asked for yet.</summary>
    private readonly List<BackgroundRead> _backgroundReads = [];

    /// <summary>For each device that reads changes: the path of the node, and where its last page has ended.</summary>
    private readonly Dictionary<Caller, (string Path, CallData PageEnd)> _changeReaders = [];

    public NodeTree(CloudCore cloud, string name)
    {
        (_cloud, Name, _access) = (cloud, name, new(cloud.Nodes, name));
        _subscriptions = new(cloud, _access);
        cloud.Calls.Add(
            $"{name}/read", (caller, call) => _cloud.Nodes.Read(Name, PathToRead(caller, call), MaxReadValues));
        cloud.Calls.Add($"{name}/page", (caller, call) =>
        {
            if (call.GetText("after").Length == 0)
                _subscriptions.OnRead(caller, call.GetNumber("id"));
            return ReadPage(PathToRead(caller, call), call.GetText("after"));
        });
        if (cloud.Revisions is null)
        {
            cloud.Calls.AddAsync($"{name}/readInBackground", ReadInBackgroundAsync, isConcurrent: true);
        }
        else
        {
            cloud.Calls.Add($"{name}/changes", ReadChanges);
            _access.Preload();
        }

        cloud.Calls.AddChange($"{name}/write", (caller, call) =>
        {
            var writes = NodeWrite.FromData(call["writes"]);
            CheckAndCountWrites(caller, writes);
            return RemoveBatch(writes) ? Dispatcher.Unfinished : Store(writes, caller.Uid);
        });
        cloud.Calls.AddChange($"{name}/publish", (caller, call) =>
        {
            caller.RequireOperator();
            var writes = NodeWrite.FromData(call["writes"]);
            return RemoveBatch(writes) ? Dispatcher.Unfinished : Store(writes);
        });
        cloud.Calls.AddChange($"{name}/replace", Replace);
        cloud.Calls.AddChange($"{name}/merge", Merge);
        cloud.Calls.AddChange($"{name}/add", Add);
        cloud.Calls.Add($"{name}/listen", Listen);
        cloud.Calls.Add($"{name}/leave", (caller, call) =>
        {
            _subscriptions.Remove(caller, call.GetNumber("id"));
            return null;
        });
    }

    /// <summary>How many values are read at once. On a server, devices read larger nodes in pages.</summary>
    private int MaxReadValues => _cloud.Revisions is null ? int.MaxValue : 5000;

    /// <summary>The tree's name in the database.</summary>
    public string Name { get; }

    /// <summary>Reads a node without checking rights, for the cloud's own services.</summary>
    public object? Read(ReadOnlySpan<string> path) =>
        _cloud.Nodes.Read(Name, path);

    public bool MayRead(string? uid, string[] path) => _access.MayRead(uid, path);

    /// <summary>Writes nodes for a device, inside a commit, if it has the right to.</summary>
    public object? CheckAndStore(IReadOnlyList<NodeWrite> writes, Caller caller)
    {
        CheckAndCountWrites(caller, writes);
        return Store(writes, caller.Uid);
    }

    /// <summary>Writes nodes without checking rights, inside a commit.</summary>
    /// <param name="uid">The user who writes; null for the cloud itself.</param>
    public object? Store(IReadOnlyList<NodeWrite> writes, string? uid = null)
    {
        foreach (var write in writes)
        {
            _cloud.Nodes.Write(Name, write);
            _access.OnWrite(write);
        }

        AddCommit(writes, uid);
        return null;
    }

    /// <summary>Writes nodes on behalf of the caller's user and counts them for the quota, inside a commit.</summary>
    /// <exception cref="RetryLaterException">The quota for the day is used up.</exception>
    public object? StoreWithQuota(Caller caller, IReadOnlyList<NodeWrite> writes)
    {
        foreach (var write in writes)
        {
            _cloud.DiskQuota.Count(caller, Tree.EstimateLength(write.Value) + TreeSize.Of(write.Value).Paths);
            if (!caller.IsLocal && _access.IsNewOwnedPath(write.Path))
                CountOwnedPath(write, caller);
        }

        return Store(writes, caller.Uid);
    }

    /// <summary>Returns steps that remove all nodes of a user, each short enough for a commit of its own.</summary>
    public IEnumerable<Action> RemoveOwned(string uid)
    {
        foreach (var ownedPaths in _access.OwnedPaths.Chunk(MaxSearchedPaths))
        {
            var hasMore = true;
            while (hasMore)
                yield return () => hasMore = RemoveNext(ownedPaths);
        }

        bool RemoveNext(string[] ownedPaths)
        {
            var nodes = _access.FindOwnedNodes(uid, ownedPaths).ToList();
            if (_cloud.Nodes.RemoveBatch(Name, nodes, deletesRevisions: true))
                return true;
            if (nodes.Count > 0)
                Store(nodes.ConvertAll(static path => new NodeWrite(path, null)));
            return false;
        }
    }

    /// <summary>Notifies the listeners of committed writes.</summary>
    /// <param name="writer">The device that has written them here; null for another server, or the cloud
    /// itself.</param>
    public void OnCommit(IReadOnlyList<NodeWrite> writes, Caller? writer)
    {
        foreach (var write in writes)
            _access.OnWrite(write);

        _backgroundReads.RemoveAll(reading => !reading.OnWrite(writes));
        _subscriptions.OnCommit(writes, writer);
    }

    public void OnCommitsMissed()
    {
        _access.Reset();
        _backgroundReads.RemoveAll(static reading => reading.IsUnclaimed);
        _backgroundReads.ForEach(static reading => reading.Restart());
        _subscriptions.OnCommitsMissed();
    }

    /// <summary>Ends the subscriptions that a device's new user may not have.</summary>
    public void RecheckAccess(Caller caller) => _subscriptions.RecheckAccess(caller);

    public void OnDisconnected(Caller caller)
    {
        _changeReaders.Remove(caller);
        _subscriptions.RemoveAll(caller);
    }

    private string[] PathToRead(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.GetText("path"));
        CheckRead(caller, path);
        return path;
    }

    /// <summary>Returns the value of a small node, or the next page of a large one.</summary>
    /// <param name="after">The path at which the last page has ended; empty at the beginning.</param>
    private SortedDictionary<string, object> ReadPage(string[] path, string after) =>
        // A node with up to a tenth of the allowed values is sent as a whole.
        after.Length == 0 && _cloud.Nodes.TryRead(Name, path, MaxReadValues / 10, out var value)
            ? CallData.CreateMap(("value", value), ("isLast", true))
            : _cloud.Nodes.ReadPage(Name, path, after);

    /// <summary>Returns the next page of changes for a device that has a copy of the node.</summary>
    /// <returns>Null if a device asks for the next page after the last one.</returns>
    private object? ReadChanges(Caller caller, CallData call)
    {
        var path = PathToRead(caller, call);
        if (NodeNames.FindOwner(path) is not { } owner || _cloud.Revisions is not { } revisions)
            throw new CloudException(CloudError.NotFound, "Only nodes that belong to a user have a list of changes.");
        var lastPage = call;
        if (call["isNext"] is not null)
        {
            var reader = _changeReaders.GetValueOrDefault(caller);
            if (reader.Path != call.GetText("path"))
                return null;
            lastPage = reader.PageEnd;
        }

        var page = _cloud.Store.Read(() =>
        {
            var changes = revisions.Read(owner, Name, path, lastPage);
            if (changes.ContainsKey("isLast") && !_cloud.Nodes.IsMap(Name, path) && Read(path) is { } value)
                changes["value"] = value;
            return changes;
        });
        if (page.ContainsKey("isLast"))
        {
            _changeReaders.Remove(caller);
        }
        else
        {
            _changeReaders[caller] = (call.GetText("path"), new(CallData.CreateMap(
                ("history", page["history"]), ("revision", page["revision"]), ("after", page["after"]))));
        }

        return page;
    }

    /// <summary>Reads a node in the background, so that the cloud's thread stays free for other calls of a starting
    /// device.</summary>
    private async Task<object?> ReadInBackgroundAsync(Caller caller, CallData call)
    {
        var query = (BackgroundQuery)call["query"]!;
        CheckRead(caller, NodePath.Split(query.Path));
        var reading = _backgroundReads.Find(candidate => candidate.IsUnclaimed && candidate.Matches(query));
        if (reading is null)
            _backgroundReads.Add(reading = new((SqliteStore)_cloud.Store, Name, query));
        // When reading ahead, the result is fetched by a later call.
        reading.IsUnclaimed = call["isUnclaimed"] is not null;
        if (reading.IsUnclaimed)
            return null;
        try
        {
            return await reading.GetResultAsync(() => _cloud.ReadCurrent(static () => true));
        }
        finally
        {
            _backgroundReads.Remove(reading);
        }
    }

    /// <summary>Writes the node, or the given writes, if the node still has the value that the caller knows. Otherwise
    /// returns its current value.</summary>
    private object? Replace(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.GetText("path"));
        CheckRead(caller, path);
        var current = Read(path);
        if (!Tree.AreEqual(current, call["known"]))
            return CallData.CreateMap(("isOther", true), ("present", current));
        var writes = call["writes"] is { } callWrites ? NodeWrite.FromData(callWrites) : [new(path, call["value"])];
        return CheckAndStore(writes, caller);
    }

    /// <summary>Merges changes of a device that was offline with those of other devices.</summary>
    private object? Merge(Caller caller, CallData call)
    {
        List<NodeChange> changes = [.. NodeChange.FromData(call["writes"])];
        var claimNode = NodePath.Split(call.GetText("claimNode"));
        CheckRead(caller, claimNode);
        var hasLastWord = Read(claimNode) is string claim && claim == call.GetText("claim");
        // Reading must be allowed too, since the result of a merge reveals the values.
        foreach (var path in changes.SelectMany(static c => new[] { c.Path, c.ContainingMap }).OfType<string[]>())
            CheckRead(caller, path);
        List<NodeWrite> writes =
        [
            .. from change in changes
               where change.ContainingMap is null || _cloud.Nodes.Has(Name, change.ContainingMap)
               let current = Read(change.Path)
               let value = change.ApplyTo(current, hasLastWord)
               where !Tree.AreEqual(value, current)
               select new NodeWrite(change.Path, value),
        ];
        return writes.Count > 0 ? CheckAndStore(writes, caller) : null;
    }

    /// <summary>Adds a value that a device copies from the cloud file on its computer. Existing nodes stay.</summary>
    private object? Add(Caller caller, CallData call)
    {
        NodeWrite write = new(NodePath.Split(call.GetText("path")), call["value"]);
        CheckRead(caller, write.Path);
        CheckAndCountWrites(caller, [write]);
        if (_cloud.Nodes.AddMissing(Name, write) is { Count: > 0 } added)
            AddCommit(added, caller.Uid);
        return null;
    }

    /// <summary>Removes the next rows of large nodes that are about to be replaced, so that other calls are answered in
    /// between. Returns false if the rest can be replaced at once.</summary>
    private bool RemoveBatch(List<NodeWrite> writes) =>
        _cloud.Options.MaxValuesPerCall < int.MaxValue && _cloud.Nodes.RemoveBatch(
            Name, writes.ConvertAll(static write => write.Path),
            // A write that is refused must leave the old value whole.
            onLarge: () => _cloud.Nodes.CheckLimit(writes));

    private object? Listen(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.GetText("path"));
        return _cloud.ReadCurrent(() =>
        {
            CheckRead(caller, path);
            var page = ReadPage(path, "");
            _subscriptions.Add(caller, call.GetNumber("id"), path);
            return page;
        });
    }

    private void AddCommit(IReadOnlyList<NodeWrite> writes, string? uid)
    {
        if (Name == NodeNames.DefaultTree)
            _cloud.Scheduler.OnStored(writes);
        _cloud.Commits.Add(Name, writes, uid);
    }

    private void CheckRead(Caller caller, string[] path)
    {
        if (!MayRead(caller.Uid, path))
            throw AccessRules.CreateRefusedError(path, "read");
    }

    private void CheckAndCountWrites(Caller caller, IReadOnlyList<NodeWrite> writes)
    {
        foreach (var write in writes)
            CheckWrite(caller, write);
    }

    private void CheckWrite(Caller caller, NodeWrite write)
    {
        var size = TreeSize.Of(write.Value, Encoding.UTF8.GetByteCount(NodePath.Join(write.Path)));
        NodePath.CheckLength(size.MaxPath);
        if (write.Path.Length + size.Depth > Tree.MaxDepth)
            throw new CloudException(CloudError.InvalidArgument, "The value is nested too deeply.");
        if (write is { Path: [NodeNames.TaskQueue, ..], Value: not null }
            && (Name != NodeNames.DefaultTree || size.Values > Scheduler.MaxTaskValues
                || Tree.EstimateLength(write.Value) > Scheduler.MaxTaskLength))
        {
            throw new CloudException(CloudError.InvalidArgument, "That is no task, or the tree has no tasks.");
        }

        if (!_access.MayWrite(caller.Uid, write))
            throw AccessRules.CreateRefusedError(write.Path, "written");
        if (!caller.IsLocal && write.Value is not null)
            CountForQuota(caller, write, size);
    }

    private void CountForQuota(Caller caller, NodeWrite write, TreeSize size)
    {
        if (write.Path is [NodeNames.TaskQueue, ..])
            _cloud.DiskQuota.CountTask(caller);
        else if (_access.IsNewOwnedPath(write.Path))
            CountOwnedPath(write, caller);
        else if (NodeNames.IsSongPlay(write.Path))
            _cloud.DiskQuota.CountPlay(caller);
        else if (NodeNames.FindOwner(write.Path) is null)
            _cloud.DiskQuota.CountShared(caller, size.Values);
    }

    /// <summary>Counts a new name like "users" below which nodes have owners. It is counted only once.</summary>
    private void CountOwnedPath(NodeWrite write, Caller caller)
    {
        _cloud.DiskQuota.CountOwnedPath(caller);
        _access.OnWrite(write);
    }
}
