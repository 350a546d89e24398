namespace Backend;

/// <summary>What a listener's handler gets: the node's value, or the error that has ended the listener. The other one
/// is null.</summary>
public readonly record struct DatabaseEvent(DataSnapshot? Snapshot, CloudException? Error);

/// <summary>Calls a handler for changes of a node. Once removed, it isn't called any more, not even for events that
/// were posted already.</summary>
internal abstract class Listener(Database database, string[] path, Action<DatabaseEvent> handler)
{
    private volatile bool _isRemoved;
    private object? _reportedValue;

    public string[] Path => path;

    /// <summary>The id of the listener in calls to the cloud.</summary>
    public long Id { get; set; }

    public bool IsRemoved
    {
        get => _isRemoved;
        set => _isRemoved = value;
    }

    /// <summary>The node's value in the cloud, without the writes of this device that still wait for the
    /// network.</summary>
    public object? CloudValue { get; private set; }

    /// <summary>Sets the first value, and raises the first events.</summary>
    public void SetFirstValue(object? stored, IReadOnlyList<IReadOnlyList<NodeWrite>> offlineWrites)
    {
        CloudValue = stored;
        _reportedValue = ApplyOffline(offlineWrites);
        OnFirst(_reportedValue);
    }

    public void Update(object? stored, IReadOnlyList<IReadOnlyList<NodeWrite>> offlineWrites)
    {
        CloudValue = stored;
        var (oldValue, newValue) = (_reportedValue, ApplyOffline(offlineWrites));
        if (Tree.AreEqual(oldValue, newValue))
            return;
        _reportedValue = newValue;
        OnChanged(oldValue, newValue);
    }

    public void Fail(Exception? error) => Raise(new DatabaseEvent(
        null,
        error as CloudException ?? new CloudException(CloudError.Unknown, error?.Message ?? "Unknown error", error)));

    protected abstract void OnFirst(object? value);

    protected abstract void OnChanged(object? before, object? value);

    protected void Raise(object? value, params ReadOnlySpan<string> below) =>
        Raise(new DatabaseEvent(new DataSnapshot(new DatabaseReference(database, [.. path, .. below]), value), null));

    private void Raise(DatabaseEvent databaseEvent) => database.Post(() =>
    {
        if (!_isRemoved)
            handler(databaseEvent);
    });

    private object? ApplyOffline(IReadOnlyList<IReadOnlyList<NodeWrite>> offlineWrites) =>
        Tree.Apply(CloudValue, path, offlineWrites.SelectMany(static writes => writes));
}
