using System.Collections.Concurrent;

namespace Backend;

/// <summary>This device's listeners to a tree of nodes. All fields except the table of handlers may only be used on the
/// device's thread.</summary>
/// <param name="unconfirmedWrites">The writes that the cloud hasn't confirmed yet.</param>
internal sealed class Listeners(
    Cloud cloud, Database database, IReadOnlyList<IReadOnlyList<NodeWrite>> unconfirmedWrites)
{
    private readonly SortedDictionary<long, Listener> _byId = [];
    private readonly ConcurrentDictionary<(string Event, string Path, Delegate Handler), Listener> _byHandler = [];

    /// <summary>Changes of nodes whose first pages are still being read, by the listener's id.</summary>
    private readonly Dictionary<long, EarlyChanges> _earlyChanges = [];

    /// <summary>The unconfirmed writes that wait for the network. Listeners already see them.</summary>
    private readonly List<IReadOnlyList<NodeWrite>> _offlineWrites = [];

    /// <summary>The number of connections so far. A change shows that the current one is new.</summary>
    private int _connectionCount;

    /// <summary>Adds a listener. One that was added before with the same handler, node and event is replaced.</summary>
    public void Add(string eventName, Delegate handler, Listener listener)
    {
        Remove(eventName, handler, listener.Path);
        _byHandler[(eventName, NodePath.Join(listener.Path), handler)] = listener;
        cloud.Run($"listen {NodePath.Join(listener.Path)}", async () =>
        {
            if (listener.IsRemoved)
                return false;
            listener.Id = cloud.NextId();
            var stored = await ReadPagesAsync(OfflineRule.Wait, listener.Id, listener.Path, "listen");
            if (listener.IsRemoved)
                return false;
            _byId[listener.Id] = listener;
            listener.SetFirstValue(stored, _offlineWrites);
            return true;
        }).ContinueWith(
            failed => listener.Fail(failed.Exception?.InnerException), TaskContinuationOptions.OnlyOnFaulted);
    }

    /// <summary>Removes a listener. Does nothing if there is none.</summary>
    public void Remove(string eventName, Delegate handler, string[] path)
    {
        if (!_byHandler.TryRemove((eventName, NodePath.Join(path), handler), out var listener))
            return;
        listener.IsRemoved = true;
        cloud.Run(null, () =>
        {
            _byId.Remove(listener.Id);
            return database.CallAsync(OfflineRule.Drop, "leave", ("id", listener.Id));
        });
    }

    /// <summary>Registers all listeners again after the device has reconnected.</summary>
    public void OnConnected()
    {
        _connectionCount++;
        foreach (var listener in _byId.Values.ToList())
            ReloadAsync(listener, "listen").LogErrors();
    }

    /// <summary>Shows listeners all unconfirmed writes, which wait for the network from now on.</summary>
    public void OnDisconnected()
    {
        _offlineWrites.Clear();
        _offlineWrites.AddRange(unconfirmedWrites);
        UpdateListeners(_byId.Values);
    }

    /// <summary>Applies changes of the cloud to a listener's node. Returns false if this tree has no such
    /// listener.</summary>
    public bool OnChanged(long id, object? writes)
    {
        if (_earlyChanges.TryGetValue(id, out var earlyChanges))
        {
            earlyChanges.Writes.AddRange(NodeWrite.FromData(writes));
            return true;
        }

        if (!_byId.TryGetValue(id, out var listener))
            return false;
        listener.Update(Tree.Apply(listener.CloudValue, [], NodeWrite.FromData(writes)), _offlineWrites);
        return true;
    }

    /// <summary>Reads a listener's node again, after the cloud has missed changes. Returns false if this tree has no
    /// such listener.</summary>
    public bool OnMissed(long id)
    {
        if (_earlyChanges.TryGetValue(id, out var earlyChanges))
            earlyChanges.HasMissed = true;
        else if (_byId.TryGetValue(id, out var listener))
            ReloadAsync(listener, "page").LogErrors();
        else
            return false;
        return true;
    }

    /// <summary>Ends a listener whose node the user may no longer read. Returns false if this tree has no such
    /// listener.</summary>
    public bool OnRefused(long id, CloudException error)
    {
        if (!_byId.Remove(id, out var listener))
            return false;
        listener.Fail(error);
        return true;
    }

    /// <summary>Shows listeners this device's writes before the cloud has them, while there is no network.</summary>
    public void AddOfflineWrites(IReadOnlyList<NodeWrite> writes)
    {
        _offlineWrites.Add(writes);
        UpdateListeners(ListenersOf(writes));
    }

    /// <summary>Ends what <see cref="AddOfflineWrites"/> has begun. Does nothing if there was a network all the
    /// time.</summary>
    public void RemoveOfflineWrites(IReadOnlyList<NodeWrite> writes)
    {
        if (_offlineWrites.Remove(writes))
            UpdateListeners(ListenersOf(writes));
    }

    /// <summary>Reads a node page by page, and applies the changes that arrive meanwhile.</summary>
    /// <param name="id">The listener's id.</param>
    /// <param name="call">The call that returns the first page: "listen" or "page".</param>
    public async Task<object?> ReadPagesAsync(OfflineRule rule, long id, string[] path, string call)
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
            await database.CallAsync(rule, name, ("id", id), ("path", at), ("after", after))
                ?? throw CloudException.CreateNetworkError());
    }

    /// <summary>Returns the listeners that these writes concern. After weeks without a network, there may be thousands
    /// of writes.</summary>
    private IEnumerable<Listener> ListenersOf(IReadOnlyList<NodeWrite> writes) =>
        _byId.Values.Where(listener => writes.Any(write => NodePath.Overlap(write.Path, listener.Path)));

    private void UpdateListeners(IEnumerable<Listener> listeners)
    {
        foreach (var listener in listeners)
            listener.Update(listener.CloudValue, _offlineWrites);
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
            _byId.Remove(listener.Id);
            listener.Fail(error);
        }
    }

    /// <summary>The changes of a node that arrived while its pages were being read.</summary>
    private sealed class EarlyChanges
    {
        public List<NodeWrite> Writes { get; } = [];

        public bool HasMissed { get; set; }
    }
}
