namespace Backend;

/// <summary>One of the cloud's trees of nodes, with the devices that listen to it.</summary>
internal sealed class NodeTree
{
    private const int MostListeners = 1000;

    /// <summary>Names to a value. Nobody could be told of what lies deeper.</summary>
    private const int Deepest = JsonNode.MaxDepth - 20;

    private readonly CloudCore _cloud;
    private readonly PathIndex<Subscription> _listeners = new();

    /// <summary>Those that aren't over, or that nobody has asked for yet.</summary>
    private readonly List<RestReading> _readings = [];

    public NodeTree(CloudCore cloud, string name)
    {
        (_cloud, Name) = (cloud, name);
        cloud.AddSlow($"{name}/read", ReadAsync);
        if (cloud is { Store: CloudFile, LargeReads: null })
            cloud.AddSlow($"{name}/rest", ReadRestAsync);
        if (cloud.LargeReads is not null)
            cloud.AddSlow($"{name}/compare", CompareAsync);
        cloud.AddChange($"{name}/write", (caller, call) => Store(NodeWrite.FromData(call["writes"]), caller));
        cloud.AddChange($"{name}/publish", (caller, call) =>
        {
            caller.RequireOperator();
            return Store(NodeWrite.FromData(call["writes"]));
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

    /// <summary>What the store calls it.</summary>
    public string Name { get; }

    /// <summary>For the cloud's own services, inside a commit.</summary>
    public object? Look(ReadOnlySpan<string> path) =>
        _cloud.Nodes.Read(Name, path, _cloud.Options.LargestNode);

    /// <summary>Inside a commit.</summary>
    /// <param name="by">Whose rights count; none if the cloud itself writes.</param>
    public object? Store(IReadOnlyList<NodeWrite> writes, Caller? by = null)
    {
        foreach (var write in writes)
        {
            if (by is not null)
                CheckWrite(by, write);
            _cloud.Nodes.Write(Name, write);
        }

        _cloud.Commits.Add(Name, writes);
        return null;
    }

    /// <summary>Everything that belongs to a user, inside a commit.</summary>
    public void RemoveOwned(string uid)
    {
        // Tasks name the user for whom they act.
        var tasks =
            from path in _cloud.Nodes.Holding(Name, [Scheduler.Queue], uid).Select(NodePath.Split)
            where path is [_, _, "uid"]
            select path[..2];
        Store([.. Access.OwnedBy(uid, _cloud.Nodes, Name).Concat(tasks).Select(static p => new NodeWrite(p, null))]);
    }

    /// <summary>Somebody has committed this.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes)
    {
        _readings.RemoveAll(reading => !reading.Hear(writes));
        // In the order in which each device began to listen.
        var concerned = writes.SelectMany(w => _listeners.Touching(w.Path)).Distinct().OrderBy(static l => l.Id);
        var mayRead = Access.ReadersOf(_cloud.Nodes, Name);
        Dictionary<string, SharedList> news = [];
        foreach (var listener in concerned.ToList())
            if (StillMayRead(listener, mayRead))
                listener.Hear(NewsOf(listener.Path));

        SharedList NewsOf(string[] path)
        {
            var at = NodePath.Join(path);
            return news.TryGetValue(at, out var known) ? known : news[at] = Subscription.NewsOf(path, writes);
        }
    }

    public void HearAnew()
    {
        _readings.RemoveAll(static reading => reading.IsAhead);
        _readings.ForEach(static reading => reading.BeginAnew());
        var mayRead = Access.ReadersOf(_cloud.Nodes, Name);
        foreach (var listener in _listeners.All.OrderBy(l => l.Id).ToList())
            if (StillMayRead(listener, mayRead))
                HearAnew(listener);
    }

    /// <summary>Somebody else is signed in there, or nobody.</summary>
    public void CheckAnew(Caller caller)
    {
        var mayRead = Access.ReadersOf(_cloud.Nodes, Name);
        foreach (var listener in Of(caller))
            StillMayRead(listener, mayRead);
    }

    public void Leave(Caller caller)
    {
        foreach (var listener in Of(caller))
            Remove(listener);
    }

    private async Task<object?> ReadAsync(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.Text("path"));
        CheckRead(caller, path);
        return _cloud.LargeReads is not { } large ? Look(path)
            : _cloud.Nodes.TryRead(Name, path, LargeReads.Few, out var value) ? value
            : await caller.InTurn(large.ReadAsync(
                caller.Address, Name, path, _cloud.Options.LargestNode));
    }

    /// <summary>Years of progress don't travel again to a device that knows most of them.</summary>
    private Task<object?> CompareAsync(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.Text("path"));
        CheckRead(caller, path);
        return caller.InTurn(_cloud.LargeReads!.CompareAsync(caller.Address, Name, path, call.Text("known")));
    }

    /// <summary>A file is read beside the cloud's thread, which the device has more to ask while it starts.</summary>
    private async Task<object?> ReadRestAsync(Caller caller, CallData call)
    {
        var query = (RestQuery)call["query"]!;
        CheckRead(caller, NodePath.Split(query.Path));
        var reading = _readings.Find(begun => begun.IsAhead && begun.IsOf(query));
        if (reading is null)
            _readings.Add(reading = new((CloudFile)_cloud.Store, Name, query));
        // Somebody will ask soon.
        reading.IsAhead = call["isAhead"] is not null;
        if (reading.IsAhead)
            return null;
        try
        {
            return await reading.EndAsync(() => _cloud.CatchUp(static () => true));
        }
        finally
        {
            _readings.Remove(reading);
        }
    }

    /// <summary>Writes the node, or whatever else the caller wants, if it still is as the caller knows it. Otherwise
    /// the answer is what it holds now.</summary>
    private object? Replace(Caller caller, CallData call)
    {
        var path = NodePath.Split(call.Text("path"));
        CheckRead(caller, path);
        var present = Look(path);
        return Tree.Same(present, call["known"])
            ? Store(call["writes"] is { } writes ? NodeWrite.FromData(writes) : [new(path, call["value"])], caller)
            : CallData.Of(("isOther", true), ("present", present));
    }

    /// <summary>A device that was cut off may have changed what another one has changed since.</summary>
    private object? Merge(Caller caller, CallData call)
    {
        var claimNode = NodePath.Split(call.Text("claimNode"));
        CheckRead(caller, claimNode);
        var hasLastWord = Look(claimNode) is string claim && claim == call.Text("claim");
        List<NodeChange> changes = [.. NodeChange.FromData(call["writes"])];
        // What becomes of a change would tell what these nodes hold.
        foreach (var path in changes.SelectMany(static c => new[] { c.Path, c.Entry }).OfType<string[]>())
            CheckRead(caller, path);
        List<NodeWrite> writes =
        [
            .. from change in changes
               where change.Entry is null || Look(change.Entry) is not null
               let present = Look(change.Path)
               let value = change.On(present, hasLastWord)
               where !Tree.Same(value, present)
               select new NodeWrite(change.Path, value),
        ];
        return writes.Count > 0 ? Store(writes, caller) : null;
    }

    /// <summary>What somebody brings along from elsewhere. Nothing is written over what is here.</summary>
    private object? Add(Caller caller, CallData call)
    {
        NodeWrite write = new(NodePath.Split(call.Text("path")), call["value"]);
        CheckRead(caller, write.Path);
        CheckWrite(caller, write);
        if (_cloud.Nodes.Add(Name, write) is { Count: > 0 } added)
            _cloud.Commits.Add(Name, added);
        return null;
    }

    private object? Listen(Caller caller, CallData call) => _cloud.CatchUp(() =>
    {
        Subscription subscription = new(this, caller, call.Number("id"), NodePath.Split(call.Text("path")));
        CheckRead(caller, subscription.Path);
        var value = LookFor(subscription);
        if (caller.Subscriptions.Count == MostListeners || !caller.Subscriptions.TryAdd(subscription.Id, subscription))
            throw new CloudException(CloudError.InvalidArgument, "There is such a listener already, or too many.");
        _listeners.Add(subscription.Path, subscription);
        return value;
    });

    /// <summary>Others wait meanwhile, as for a change.</summary>
    private object? LookFor(Subscription listener) => _cloud.Nodes.Read(
        Name, listener.Path, Math.Min(_cloud.Options.LargestNode, _cloud.Options.LargestChange));

    private void HearAnew(Subscription listener)
    {
        try
        {
            listener.HearAnew(LookFor(listener));
        }
        catch (CloudException error)
        {
            // It has grown too large, which the others have no part in.
            Remove(listener);
            listener.Refuse(error);
        }
    }

    private List<Subscription> Of(Caller caller) =>
        [.. caller.Subscriptions.Values.Where(s => s.Database == this).OrderBy(static s => s.Id)];

    private void Remove(Subscription subscription)
    {
        subscription.Caller.Subscriptions.Remove(subscription.Id);
        _listeners.Remove(subscription.Path, subscription);
    }

    /// <summary>Whoever may no longer read a node hears so, and nothing more.</summary>
    private bool StillMayRead(Subscription listener, Func<string?, string[], bool> mayRead)
    {
        if (mayRead(listener.Caller.Uid, listener.Path))
            return true;
        Remove(listener);
        listener.Refuse(Refused(listener.Path, "read"));
        return false;
    }

    private void CheckRead(Caller caller, string[] path)
    {
        if (!Access.MayRead(_cloud.Nodes, Name, caller.Uid, path))
            throw Refused(path, "read");
    }

    private void CheckWrite(Caller caller, NodeWrite write)
    {
        if (write.Path.Length + Tree.Depth(write.Value) > Deepest)
            throw new CloudException(CloudError.InvalidArgument, "The value is nested too deeply.");
        if (!Access.MayWrite(_cloud.Nodes, Name, caller.Uid, write))
            throw Refused(write.Path, "written");
        if (write is { Path: [Scheduler.Queue, ..], Value: not null })
            _cloud.Allowance.CountTask(caller);
        else if (write.Value is not null && Access.OwnerOf(write.Path) is null)
            _cloud.Allowance.CountCommon(caller, Tree.Count(write.Value));
    }

    private static CloudException Refused(string[] path, string what) =>
        new(CloudError.PermissionDenied, $"Permission denied: \"{NodePath.Join(path)}\" can't be {what} from here.");
}
