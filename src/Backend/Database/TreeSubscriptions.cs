namespace Backend;

/// <summary>The subscriptions to nodes of a tree. Notifies the devices of changes.</summary>
internal sealed class TreeSubscriptions(CloudCore cloud, AccessRules access)
{
    /// <summary>How many bytes the subscriptions of a device may take. Usual are 5,000.</summary>
    private const int MaxBytesPerDevice = 40_000;

    /// <summary>How many devices are notified at once. If a node has more, calls are answered in between.</summary>
    private const int MaxNotifiedAtOnce = 1000;

    private readonly PathIndex<Subscription> _subscriptions = new();

    /// <summary>Notifications for nodes with many subscriptions, in the order in which they are sent.</summary>
    private readonly Queue<PendingNotification> _pendingNotifications = [];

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
    public void OnCommit(IReadOnlyList<NodeWrite> writes)
    {
        _commitCount++;
        List<Subscription> affected = [];
        foreach (var path in writes.SelectMany(write => _subscriptions.FindOverlapping(write.Path)).Distinct())
        {
            if (_subscriptions.ItemsAt(path).Count > MaxNotifiedAtOnce
                || _pendingNotifications.Any(pending => pending.Path == path))
            {
                QueueNotification(path, writes);
            }
            else
            {
                affected.AddRange(_subscriptions.ItemsAt(path));
            }
        }

        var mayRead = access.CreateReadCheck();
        Dictionary<string, SharedList> changesByPath = [];
        // Devices get their notifications in the order in which they have subscribed.
        foreach (var subscription in affected.OrderBy(static subscription => subscription.Id))
        {
            if (EndUnlessAllowed(subscription, mayRead))
                subscription.SendChange(ChangesAt(subscription.Path));
        }

        SharedList ChangesAt(string[] path)
        {
            var joinedPath = NodePath.Join(path);
            if (!changesByPath.TryGetValue(joinedPath, out var changes))
                changesByPath[joinedPath] = changes = Subscription.ChangesOf(path, writes);
            return changes;
        }
    }

    /// <summary>Tells all devices to read their nodes again.</summary>
    public void OnCommitsMissed()
    {
        // Older changes needn't be sent any more.
        _pendingNotifications.Clear();
        var mayRead = access.CreateReadCheck();
        foreach (var subscription in _subscriptions.All.OrderBy(static s => s.Id).ToList())
        {
            if (EndUnlessAllowed(subscription, mayRead))
                subscription.SendMissed();
        }
    }

    /// <summary>Queues a notification for a node with many subscriptions. Changes are combined until the first device
    /// is notified.</summary>
    private void QueueNotification(string path, IReadOnlyList<NodeWrite> writes)
    {
        var isScheduled = _pendingNotifications.Count > 0;
        var pending = _pendingNotifications.LastOrDefault(
            pending => pending.Path == path && pending.Subscriptions is null);
        if (pending is null)
            _pendingNotifications.Enqueue(pending = new PendingNotification(path));
        pending.Writes.AddRange(writes);
        pending.LastCommit = _commitCount;
        if (!isScheduled)
            cloud.Post(SendPendingNotifications);
    }

    private void SendPendingNotifications()
    {
        var mayRead = access.CreateReadCheck();
        try
        {
            for (var count = 0; count < MaxNotifiedAtOnce && _pendingNotifications.TryPeek(out var pending); count++)
            {
                pending.Subscriptions ??= new([.. _subscriptions.ItemsAt(pending.Path)]);
                if (!pending.Subscriptions.TryDequeue(out var subscription))
                {
                    _pendingNotifications.Dequeue();
                }
                // Skip devices that have subscribed later, since they have read the new value.
                else if (subscription.CommitCountAtRead < pending.LastCommit
                    && subscription.Caller.Subscriptions.GetValueOrDefault(subscription.Id) == subscription
                    && EndUnlessAllowed(subscription, mayRead))
                {
                    pending.Changes ??= Subscription.ChangesOf(subscription.Path, pending.Writes);
                    subscription.SendChange(pending.Changes);
                }
            }
        }
        catch
        {
            cloud.RetryNotificationsSoon();
            throw;
        }

        if (_pendingNotifications.Count > 0)
            cloud.Post(SendPendingNotifications);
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

        public List<NodeWrite> Writes { get; } = [];

        /// <summary>The number of the last commit that it contains.</summary>
        public long LastCommit { get; set; }

        /// <summary>The subscriptions that haven't been notified yet; null before the first one is.</summary>
        public Queue<Subscription>? Subscriptions { get; set; }

        public SharedList? Changes { get; set; }
    }
}
