using System.Diagnostics;

namespace Backend;

/// <summary>The subscriptions to nodes of a tree. Notifies the devices of changes.</summary>
internal sealed class TreeSubscriptions(CloudCore cloud, AccessRules access)
{
    /// <summary>How many bytes the subscriptions of a device may take. Usual are 5,000.</summary>
    private const int MaxBytesPerDevice = 40_000;

    /// <summary>How many subscriptions are notified at once. If there are more, calls run in between.</summary>
    private const int MaxNotifiedAtOnce = 1000;

    /// <summary>How many nodes are looked at for a commit. If there are more below the written ones, they are searched
    /// for between other calls, and their devices have to read them again.</summary>
    private const int MaxNodesAtOnce = 5000;

    /// <summary>How many writes take as long to search for those that concern a node as notifying one
    /// subscription.</summary>
    private const int WritesPerSubscription = 20;

    /// <summary>How many subscriptions are notified before the time is looked at.</summary>
    private const int BatchSize = 50;

    /// <summary>How many nodes may wait with all their changes, and how many changes may wait for a node. The devices
    /// of all others have to read their nodes again.</summary>
    private const int MaxPendingNodes = 1000;
    private const int MaxPendingWrites = 1000;

    /// <summary>How many characters all devices that listen to a node get of a change together. If there are more, the
    /// devices have to read the node again: each takes time of its own then, and those that receive nothing take
    /// none.</summary>
    private const int MaxTotalCharacters = 2 << 20;

    /// <summary>Comes after the path of a notification for all nodes below that path.</summary>
    private const char AllBelow = '/';

    private readonly PathIndex<Subscription> _subscriptions = new();

    /// <summary>Notifications that are sent between other calls, in order.</summary>
    private readonly Queue<PendingNotification> _pendingNotifications = [];

    /// <summary>The last of them for each path.</summary>
    private readonly Dictionary<string, PendingNotification> _lastPending = [];
    private bool _isSending;

    /// <summary>How many commits were processed.</summary>
    private long _commitCount;

    /// <summary>Adds a subscription for a device that has just read the node.</summary>
    public void Add(Caller caller, long id, string[] path)
    {
        if (caller.Subscriptions.Values.Sum(static s => s.Size) > MaxBytesPerDevice
            || caller.Subscriptions.ContainsKey(id))
        {
            throw new CloudException(
                CloudError.InvalidArgument,
                $"The device has a listener with the id {id} already, or too many listeners.");
        }

        Subscription subscription = new(this, caller, id, path, _commitCount);
        caller.Subscriptions.Add(id, subscription);
        _subscriptions.Add(path, subscription);
    }

    public void Remove(Caller caller, long id)
    {
        if (caller.Subscriptions.GetValueOrDefault(id) is { } subscription && subscription.Owner == this)
            Remove(subscription);
    }

    /// <summary>Called when a device has begun to read a node that it listens to again.</summary>
    public void OnRead(Caller caller, long id)
    {
        if (caller.Subscriptions.GetValueOrDefault(id) is { } subscription && subscription.Owner == this)
            subscription.OnRead();
    }

    public void RemoveAll(Caller caller)
    {
        foreach (var subscription in SubscriptionsOf(caller))
            Remove(subscription);
    }

    /// <summary>Ends the subscriptions that a device's new user may not have.</summary>
    public void RecheckAccess(Caller caller)
    {
        var mayRead = access.CreateReadCheck();
        foreach (var subscription in SubscriptionsOf(caller))
            EndUnlessAllowed(subscription, mayRead);
    }

    /// <summary>Notifies the devices of committed writes.</summary>
    /// <param name="writer">The device that the time is charged to; null if there is none.</param>
    public void OnCommit(IReadOnlyList<NodeWrite> writes, Caller? writer)
    {
        _commitCount++;
        Notify(_subscriptions.FindOverlapping([.. writes.Select(static write => write.Path)]), writes, writer);
    }

    /// <summary>Tells all devices to read their nodes again.</summary>
    public void OnCommitsMissed()
    {
        _commitCount++;
        // Older changes needn't be sent any more.
        _pendingNotifications.Clear();
        _lastPending.Clear();
        Notify(_subscriptions.FindOverlapping([[]]), writes: null, writer: null);
    }

    /// <param name="writes">Null if the devices have to read the nodes again.</param>
    private void Notify(IEnumerable<string> paths, IReadOnlyList<NodeWrite>? writes, Caller? writer)
    {
        List<Subscription> affected = [];
        var (count, nodeCount) = (0, 0);
        foreach (var path in paths)
        {
            if (++nodeCount > MaxNodesAtOnce)
            {
                foreach (var write in writes ?? [new([], null)])
                    QueueAll(write.Path, writer);
                break;
            }

            var subscriptions = _subscriptions.ItemsAt(path);
            count += subscriptions.Count + ((writes?.Count ?? 0) / WritesPerSubscription);
            // Changes of a node must arrive in order.
            if (count > MaxNotifiedAtOnce || _lastPending.ContainsKey(path))
                QueueNotification(path, writes, writer);
            else
                affected.AddRange(subscriptions);
        }

        var mayRead = access.CreateReadCheck();
        Dictionary<string, SharedList?> changesByPath = [];
        // Devices get their notifications in the order in which they have subscribed.
        foreach (var subscription in affected.OrderBy(static subscription => subscription.Id))
        {
            if (EndUnlessAllowed(subscription, mayRead))
                subscription.Send(ChangesAt(subscription.Path));
        }

        SharedList? ChangesAt(string[] path)
        {
            var joinedPath = NodePath.Join(path);
            if (!changesByPath.TryGetValue(joinedPath, out var changes))
                changesByPath[joinedPath] = changes = FindChanges(joinedPath, writes);
            return changes;
        }
    }

    /// <summary>Returns the changes of a node; null if its devices have to read it again.</summary>
    private SharedList? FindChanges(string path, IReadOnlyList<NodeWrite>? writes)
    {
        if (writes is null)
            return null;
        var changes = Subscription.ChangesOf(NodePath.SplitStored(path), writes);
        var count = _subscriptions.ItemsAt(path).Count;
        return count > 1 && (long)count * changes.Length > MaxTotalCharacters ? null : changes;
    }

    /// <summary>Lets the devices of a node, and of all above and below it, read their nodes again.</summary>
    private void QueueAll(string[] path, Caller? writer)
    {
        foreach (var above in _subscriptions.FindAbove(path))
            QueueNotification(above, writes: null, writer);
        QueueNotification(NodePath.Join(path) + AllBelow, writes: null, writer);
    }

    /// <summary>Queues a notification. Changes of a node are combined until its first device is notified.</summary>
    private void QueueNotification(string path, IReadOnlyList<NodeWrite>? writes, Caller? writer)
    {
        if (!_lastPending.TryGetValue(path, out var pending) || pending.HasBegun)
        {
            _lastPending[path] = pending = new PendingNotification(path);
            _pendingNotifications.Enqueue(pending);
        }

        pending.Add(_pendingNotifications.Count <= MaxPendingNodes ? writes : null);
        pending.LastCommit = _commitCount;
        pending.Writer = writer;
        if (_isSending)
            return;
        _isSending = true;
        cloud.Post(SendPendingNotifications);
    }

    /// <summary>Sends notifications for some milliseconds, and goes on after other jobs.</summary>
    private void SendPendingNotifications()
    {
        _isSending = false;
        var mayRead = access.CreateReadCheck();
        var start = Stopwatch.GetTimestamp();
        try
        {
            while (Stopwatch.GetElapsedTime(start) < Dispatcher.MaxTurnTime
                && _pendingNotifications.TryPeek(out var pending))
            {
                var begin = Stopwatch.GetTimestamp();
                SendBatch(pending, mayRead);
                if (pending.Writer is { } writer)
                    cloud.Dispatcher.Charge(writer, Stopwatch.GetTimestamp() - begin);
            }
        }
        catch
        {
            cloud.RetryNotificationsSoon();
            throw;
        }

        if (_pendingNotifications.Count == 0)
            return;
        _isSending = true;
        cloud.Post(SendPendingNotifications);
    }

    /// <summary>Notifies the next devices of a node.</summary>
    private void SendBatch(PendingNotification pending, Func<string?, string[], bool> mayRead)
    {
        if (!pending.HasBegun)
        {
            pending.HasBegun = true;
            pending.Subscriptions = new(_subscriptions.ItemsAt(pending.Path));
            pending.Changes = FindChanges(pending.Path, pending.Writes);
        }

        for (var i = 0; i < BatchSize; i++)
        {
            if (pending.Subscriptions.Count == 0 && pending.Path.EndsWith(AllBelow))
                FindNext(pending);
            if (!pending.Subscriptions.TryDequeue(out var subscription))
            {
                _pendingNotifications.Dequeue();
                if (_lastPending.GetValueOrDefault(pending.Path) == pending)
                    _lastPending.Remove(pending.Path);
                return;
            }

            // Skip devices that have subscribed later, since they have read the new value.
            if (subscription.CommitCountAtRead < pending.LastCommit
                && subscription.Caller.Subscriptions.GetValueOrDefault(subscription.Id) == subscription
                && EndUnlessAllowed(subscription, mayRead))
            {
                subscription.Send(pending.Changes);
            }
        }
    }

    /// <summary>Adds the subscriptions of the next node below a written one.</summary>
    private void FindNext(PendingNotification pending)
    {
        if (_subscriptions.FindBelow(pending.Path[..^1], pending.LastSearched).FirstOrDefault() is not { } next)
            return;
        pending.LastSearched = next;
        pending.Subscriptions = new(_subscriptions.ItemsAt(next));
    }

    private List<Subscription> SubscriptionsOf(Caller caller) =>
        [.. caller.Subscriptions.Values.Where(s => s.Owner == this).OrderBy(static s => s.Id)];

    private void Remove(Subscription subscription)
    {
        subscription.Caller.Subscriptions.Remove(subscription.Id);
        _subscriptions.Remove(subscription.Path, subscription);
    }

    /// <summary>Ends a subscription and tells the device, if its user may no longer read the node. Returns whether the
    /// subscription stays.</summary>
    private bool EndUnlessAllowed(Subscription subscription, Func<string?, string[], bool> mayRead)
    {
        if (mayRead(subscription.Caller.Uid, subscription.Path))
            return true;
        Remove(subscription);
        subscription.SendRefused(AccessRules.CreateRefusedError(subscription.Path, "read"));
        return false;
    }

    /// <summary>Changes of a node that some of its many subscribers haven't received yet.</summary>
    private sealed class PendingNotification(string path)
    {
        public string Path => path;

        /// <summary>The writes; null if the devices have to read the node again.</summary>
        public List<NodeWrite>? Writes { get; private set; } = [];

        /// <summary>What the devices get; null if they have to read the node again. Set once the first is
        /// notified.</summary>
        public SharedList? Changes { get; set; }

        /// <summary>The number of the last commit that it contains.</summary>
        public long LastCommit { get; set; }

        /// <summary>The device that has written last, if it is connected to this server.</summary>
        public Caller? Writer { get; set; }

        /// <summary>Whether the first device may have been notified.</summary>
        public bool HasBegun { get; set; }

        /// <summary>The subscriptions that were found and haven't been notified yet.</summary>
        public Queue<Subscription> Subscriptions { get; set; } = [];

        /// <summary>The last path below the written node whose subscriptions were found; empty before the
        /// first.</summary>
        public string LastSearched { get; set; } = "";

        /// <summary>Adds the writes of a commit; null if the devices have to read the node again.</summary>
        public void Add(IReadOnlyList<NodeWrite>? writes)
        {
            if (writes is null || Writes?.Count + writes.Count > MaxPendingWrites)
                Writes = null;
            Writes?.AddRange(writes!);
        }
    }
}
