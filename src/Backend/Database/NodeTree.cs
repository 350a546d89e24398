using System.Data.Common;
using System.Text;

namespace Backend;

/// <summary>The cloud's side of a tree of nodes: answers its calls, and notifies the devices that listen.</summary>
internal sealed class NodeTree
{
    /// <summary>How many bytes the subscriptions of a device may take. Usual are 5,000.</summary>
    private const int MaxListenedBytes = 40_000;

    /// <summary>How many listeners are notified at once. If a node has more, calls are answered in between.</summary>
    private const int MaxNotifiedAtOnce = 1000;

    private readonly CloudCore _cloud;
    private readonly Access _access;
    private readonly PathIndex<Subscription> _listeners = new();

    /// <summary>Notifications for nodes with many listeners, in the order in which they are sent.</summary>
    private readonly Queue<PendingNews> _pendingNews = [];

    /// <summary>How many commits were processed.</summary>
    private long _commitCount;

    /// <summary>Background reads that are running, or whose result no device has asked for yet.</summary>
    private readonly List<BackgroundRead> _readings = [];

    public NodeTree(CloudCore cloud, string name)
    {
        (_cloud, Name, _access) = (cloud, name, new(cloud.Nodes, name));
        cloud.Add($"{name}/read", (caller, call) => _cloud.Nodes.Read(Name, PathToRead(caller, call), MaxRead));
        cloud.Add($"{name}/page", (caller, call) => ReadPage(PathToRead(caller, call), call.Text("after")));
        if (cloud.Revisions is null)
        {
            cloud.AddSlow($"{name}/readInBackground", ReadRestAsync, isBeside: true);
        }
        else
        {
            cloud.Add($"{name}/changes", ReadChanges);
            _access.Preload();
        }

        cloud.AddChange($"{name}/write", (caller, call) =>
        {
            var writes = NodeWrite.FromData(call["writes"]);
            Check(caller, writes);
            return RemoveBatch(writes) ? Dispatcher.Unfinished : Store(writes, caller.Uid);
        });
        cloud.AddChange($"{name}/publish", (caller, call) =>
        {
            caller.RequireOperator();
            var writes = NodeWrite.FromData(call["writes"]);
            return RemoveBatch(writes) ? Dispatcher.Unfinished : Store(writes);
        });
        cloud.AddChange($"{name}/replace", Replace);
        cloud.AddChange($"{name}/merge", Merge);
        cloud.AddChange($"{name}/add", Add);
        cloud.Add($"{name}/listen", Listen);
        cloud.Add($"{name}/leave", (caller, call) =>
        {
            if (caller.Subscriptions.GetValueOrDefault(call.Number("id")) is { } subscription)
                Remove(subscription);
            return null;
        });
    }

    /// <summary>How many values are read at once. On a server, devices read larger nodes in pages.</summary>
    private int MaxRead => _cloud.Revisions is null ? int.MaxValue : 5000;

    /// <summary>The tree's name in the database.</summary>
    public string Name { get; }

    /// <summary>Reads a node without checking rights, for the cloud's own services.</summary>
    public object? Read(ReadOnlySpan<string> path) =>
        _cloud.Nodes.Read(Name, path);

    public bool MayRead(string? uid, string[] path) => _access.MayRead(uid, path);

    /// <summary>Writes nodes for a device, inside a commit, if it has the right to.</summary>
    public object? CheckAndStore(IReadOnlyList<NodeWrite> writes, Caller caller)
    {
        Check(caller, writes);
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

        _cloud.Commits.Add(Name, writes, uid);
        return null;
    }

    /// <summary>Writes nodes on behalf of a user and counts them for the user's quota, inside a commit.</summary>
    /// <exception cref="RetryLaterException">The quota for the day is used up.</exception>
    public object? StoreFor(string uid, string place, IReadOnlyList<NodeWrite> writes)
    {
        foreach (var write in writes)
        {
            _cloud.DiskQuota.Count(uid, place, Tree.LengthOf(write.Value) + TreeSize.Of(write.Value).Paths);
            if (place.Length > 0 && _access.IsNewOwnedPath(write.Path))
                CountOwnedPath(write, uid, place);
        }

        return Store(writes, uid);
    }

    /// <summary>Returns steps that remove most rows of a user's large nodes, each short enough for a commit of its
    /// own.</summary>
    public IEnumerable<Action> PrepareToRemove(string uid)
    {
        foreach (var path in _access.OwnedBy(uid).ToList())
        {
            while (_cloud.Nodes.IsLarge(Name, path))
                yield return () => _cloud.Nodes.RemoveBatch(Name, path, isForgotten: true);
        }
    }

    /// <summary>Removes all nodes of a user, inside a commit.</summary>
    public void RemoveOwned(string uid)
    {
        var tasks = Name == CloudCore.DefaultTree ? _cloud.Scheduler.TasksOf(uid) : [];
        Store(
        [
            .. _access.OwnedBy(uid).Concat(tasks.Select(static id => (string[])[Scheduler.Queue, id]))
                .Select(static path => new NodeWrite(path, null)),
        ]);
        _cloud.Revisions?.Forget(uid);
    }

    /// <summary>Notifies the listeners of committed writes.</summary>
    public void OnCommit(IReadOnlyList<NodeWrite> writes)
    {
        foreach (var write in writes)
            _access.OnWrite(write);

        _readings.RemoveAll(reading => !reading.OnWrite(writes));
        _commitCount++;
        List<Subscription> concerned = [];
        foreach (var path in writes.SelectMany(write => _listeners.Overlapping(write.Path)).Distinct())
        {
            if (_listeners.At(path).Count > MaxNotifiedAtOnce
                || _pendingNews.Any(late => late.Path == path))
                QueueNews(path, writes);
            else
                concerned.AddRange(_listeners.At(path));
        }

        var mayRead = _access.NewReaders();
        Dictionary<string, SharedList> news = [];
        // Devices get their notifications in the order in which they have subscribed.
        foreach (var listener in concerned.OrderBy(static listener => listener.Id))
        {
            if (StillMayRead(listener, mayRead))
                listener.SendChange(ChangesAt(listener.Path));
        }

        SharedList ChangesAt(string[] path)
        {
            var at = NodePath.Join(path);
            if (!news.TryGetValue(at, out var changes))
                news[at] = changes = Subscription.NewsOf(path, writes);
            return changes;
        }
    }

    public void OnCommitsMissed()
    {
        _access.Reset();
        _readings.RemoveAll(static reading => reading.IsAhead);
        _readings.ForEach(static reading => reading.Restart());
        // All listeners read their nodes anew, so older changes needn't be sent.
        _pendingNews.Clear();
        var mayRead = _access.NewReaders();
        foreach (var listener in _listeners.All.OrderBy(l => l.Id).ToList())
        {
            if (StillMayRead(listener, mayRead))
                listener.SendMissed();
        }
    }

    /// <summary>Ends the subscriptions that a device's new user may not have.</summary>
    public void RecheckAccess(Caller caller)
    {
        var mayRead = _access.NewReaders();
        foreach (var listener in Of(caller))
            StillMayRead(listener, mayRead);
    }

    public void Leave(Caller caller)
    {
        foreach (var listener in Of(caller))
            Remove(listener);
    }

    private string[] PathToRead(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.Text("path"));
        CheckRead(caller, path);
        return path;
    }

    /// <summary>Returns the value of a small node, or the next page of a large one.</summary>
    /// <param name="after">The path at which the last page has ended; empty at the beginning.</param>
    private SortedDictionary<string, object> ReadPage(string[] path, string after) =>
        after.Length == 0 && _cloud.Nodes.TryRead(Name, path, MaxRead / 10, out var value)
            ? CallData.Of(("value", value), ("isLast", true))
            : _cloud.Nodes.ReadPage(Name, path, after);

    /// <summary>Returns the next page of changes for a device that has a copy of the node.</summary>
    private object? ReadChanges(Caller caller, CallData call)
    {
        var path = PathToRead(caller, call);
        if (Access.OwnerOf(path) is not { } owner || _cloud.Revisions is not { } revisions)
            throw new CloudException(CloudError.NotFound, "Only what belongs to somebody is read like this.");
        return _cloud.Store.Read(() =>
        {
            var page = revisions.Read(owner, Name, path, call);
            if (page.ContainsKey("isLast") && !_cloud.Nodes.IsMap(Name, path) && Read(path) is { } value)
                page["value"] = value;
            return page;
        });
    }

    /// <summary>Reads a node in the background, so that the cloud's thread stays free for other calls of a starting
    /// device.</summary>
    private async Task<object?> ReadRestAsync(Caller caller, CallData call)
    {
        var query = (BackgroundQuery)call["query"]!;
        CheckRead(caller, NodePath.Split(query.Path));
        var reading = _readings.Find(begun => begun.IsAhead && begun.IsOf(query));
        if (reading is null)
            _readings.Add(reading = new((SqliteStore)_cloud.Store, Name, query));
        // When reading ahead, the result is fetched by a later call.
        reading.IsAhead = call["isUnclaimed"] is not null;
        if (reading.IsAhead)
            return null;
        try
        {
            return await reading.EndAsync(() => _cloud.ReadCurrent(static () => true));
        }
        finally
        {
            _readings.Remove(reading);
        }
    }

    /// <summary>Writes the node, or the given writes, if the node still has the value that the caller knows. Otherwise
    /// returns its present value.</summary>
    private object? Replace(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.Text("path"));
        CheckRead(caller, path);
        var present = Read(path);
        if (!Tree.Same(present, call["known"]))
            return CallData.Of(("isOther", true), ("present", present));
        var writes = call["writes"] is { } given ? NodeWrite.FromData(given) : [new(path, call["value"])];
        return CheckAndStore(writes, caller);
    }

    /// <summary>Merges changes of a device that was offline with those of other devices.</summary>
    private object? Merge(Caller caller, CallData call)
    {
        List<NodeChange> changes = [.. NodeChange.FromData(call["writes"])];
        var claimNode = NodePath.Split(call.Text("claimNode"));
        CheckRead(caller, claimNode);
        var hasLastWord = Read(claimNode) is string claim && claim == call.Text("claim");
        // Reading must be allowed too, since the result of a merge reveals the values.
        foreach (var path in changes.SelectMany(static c => new[] { c.Path, c.Entry }).OfType<string[]>())
            CheckRead(caller, path);
        List<NodeWrite> writes =
        [
            .. from change in changes
               where change.Entry is null || _cloud.Nodes.Has(Name, change.Entry)
               let present = Read(change.Path)
               let value = change.On(present, hasLastWord)
               where !Tree.Same(value, present)
               select new NodeWrite(change.Path, value),
        ];
        return writes.Count > 0 ? CheckAndStore(writes, caller) : null;
    }

    /// <summary>Adds a value that a device copies from its own file. Existing nodes stay.</summary>
    private object? Add(Caller caller, CallData call)
    {
        NodeWrite write = new(NodePath.Split(call.Text("path")), call["value"]);
        CheckRead(caller, write.Path);
        Check(caller, [write]);
        if (_cloud.Nodes.Add(Name, write) is { Count: > 0 } added)
            _cloud.Commits.Add(Name, added, caller.Uid);
        return null;
    }

    /// <summary>Removes the next rows of a large node that is about to be replaced, so that other calls are answered in
    /// between. Returns false if there is none.</summary>
    private bool RemoveBatch(List<NodeWrite> writes)
    {
        if (_cloud.Options.MaxValuesOfCall == int.MaxValue
            || writes.Find(write => _cloud.Nodes.IsLarge(Name, write.Path)) is not { Path: { } path })
        {
            return false;
        }

        _cloud.Nodes.RemoveBatch(Name, path);
        return true;
    }

    private object? Listen(Caller caller, CallData call)
    {
        Subscription subscription = new(this, caller, call.Number("id"), NodePath.Split(call.Text("path")));
        return _cloud.ReadCurrent(() =>
        {
            CheckRead(caller, subscription.Path);
            if (caller.Subscriptions.Values.Sum(static s => s.Size) > MaxListenedBytes
                || caller.Subscriptions.ContainsKey(subscription.Id))
            {
                throw new CloudException(CloudError.InvalidArgument, "There is such a listener already, or too many.");
            }

            var page = ReadPage(subscription.Path, "");
            subscription.Since = _commitCount;
            caller.Subscriptions.Add(subscription.Id, subscription);
            _listeners.Add(subscription.Path, subscription);
            return page;
        });
    }

    /// <summary>Queues a notification for a node with many listeners. Changes are combined until the first listener is
    /// notified.</summary>
    private void QueueNews(string path, IReadOnlyList<NodeWrite> writes)
    {
        var isComing = _pendingNews.Count > 0;
        var late = _pendingNews.LastOrDefault(
            late => late.Path == path && late.Listeners is null);
        if (late is null)
            _pendingNews.Enqueue(late = new PendingNews(path));
        late.Writes.AddRange(writes);
        late.Heard = _commitCount;
        if (!isComing)
            _cloud.Post(SendPendingNews);
    }

    private void SendPendingNews()
    {
        var mayRead = _access.NewReaders();
        try
        {
            for (var count = 0; count < MaxNotifiedAtOnce && _pendingNews.TryPeek(out var late); count++)
            {
                late.Listeners ??= new([.. _listeners.At(late.Path)]);
                if (!late.Listeners.TryDequeue(out var listener))
                {
                    _pendingNews.Dequeue();
                }
                // Skip listeners that have subscribed later, since they have read the new value.
                else if (listener.Since < late.Heard
                    && listener.Caller.Subscriptions.GetValueOrDefault(listener.Id) == listener
                    && StillMayRead(listener, mayRead))
                {
                    late.News ??= Subscription.NewsOf(listener.Path, late.Writes);
                    listener.SendChange(late.News);
                }
            }
        }
        catch
        {
            _cloud.RetryNotifications();
            throw;
        }

        if (_pendingNews.Count > 0)
            _cloud.Post(SendPendingNews);
    }

    private List<Subscription> Of(Caller caller) =>
        [.. caller.Subscriptions.Values.Where(s => s.Database == this).OrderBy(static s => s.Id)];

    private void Remove(Subscription subscription)
    {
        subscription.Caller.Subscriptions.Remove(subscription.Id);
        _listeners.Remove(subscription.Path, subscription);
    }

    /// <summary>Ends a subscription and tells the device, if its user may no longer read the node. Returns whether the
    /// subscription stays.</summary>
    private bool StillMayRead(Subscription listener, Func<string?, string[], bool> mayRead)
    {
        if (mayRead(listener.Caller.Uid, listener.Path))
            return true;
        Remove(listener);
        listener.SendRefused(Refused(listener.Path, "read"));
        return false;
    }

    private void CheckRead(Caller caller, string[] path)
    {
        if (!MayRead(caller.Uid, path))
            throw Refused(path, "read");
    }

    private void Check(Caller caller, IReadOnlyList<NodeWrite> writes)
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
        if (write is { Path: [Scheduler.Queue, ..], Value: not null }
            && (Name != CloudCore.DefaultTree || size.Values > Scheduler.MaxTaskValues
                || Tree.LengthOf(write.Value) > Scheduler.MaxTaskLength))
        {
            throw new CloudException(CloudError.InvalidArgument, "That is no task.");
        }

        if (!_access.MayWrite(caller.Uid, write))
            throw Refused(write.Path, "written");
        if (!caller.IsLocal && write.Value is not null)
            Count(caller, write, size);
    }

    private void Count(Caller caller, NodeWrite write, TreeSize size)
    {
        if (write.Path is [Scheduler.Queue, ..])
            _cloud.DiskQuota.CountTask(caller);
        else if (_access.IsNewOwnedPath(write.Path))
            CountOwnedPath(write, caller.Uid ?? "", caller.Address);
        else if (Access.IsPlay(write.Path))
            _cloud.DiskQuota.CountPlay(caller);
        else if (Access.OwnerOf(write.Path) is null)
            _cloud.DiskQuota.CountShared(caller, size.Values);
    }

    /// <summary>Counts a new parent of owned nodes, once.</summary>
    private void CountOwnedPath(NodeWrite write, string uid, string address)
    {
        _cloud.DiskQuota.CountOwnedPath(uid, address);
        _access.OnWrite(write);
    }

    private static CloudException Refused(string[] path, string what) =>
        new(CloudError.PermissionDenied, $"Permission denied: \"{NodePath.Join(path)}\" can't be {what} from here.");

    /// <summary>Changes of a node that some of its many listeners haven't received yet.</summary>
    private sealed class PendingNews(string path)
    {
        public string Path => path;

        public List<NodeWrite> Writes { get; } = [];

        /// <summary>The number of the last commit that it contains.</summary>
        public long Heard { get; set; }

        /// <summary>The listeners that haven't been notified yet; null before the first one is.</summary>
        public Queue<Subscription>? Listeners { get; set; }

        public SharedList? News { get; set; }
    }
}
