namespace Backend;

/// <summary>What a listener hears: what the node holds now, or why it can't be told.</summary>
public readonly record struct DatabaseEvent(DataSnapshot? Snapshot, CloudException? Error);

/// <summary>Somebody who wants to know what becomes of a node. A removed one hears nothing more, not even what is on
/// its way.</summary>
internal abstract class Listener(Database database, string[] path, Action<DatabaseEvent> handler)
{
    private volatile bool _isRemoved;
    private object? _shown;

    public string[] Path => path;

    /// <summary>What the cloud is told to call it.</summary>
    public long Id { get; set; }

    public bool IsRemoved
    {
        get => _isRemoved;
        set => _isRemoved = value;
    }

    /// <summary>What all devices agree on, without this one's waiting writes.</summary>
    public object? Stored { get; private set; }

    /// <summary>The present content comes first.</summary>
    public void Begin(object? stored, IReadOnlyList<IReadOnlyList<NodeWrite>> waiting)
    {
        Stored = stored;
        _shown = WithWaiting(waiting);
        First(_shown);
    }

    public void Hear(object? stored, IReadOnlyList<IReadOnlyList<NodeWrite>> waiting)
    {
        Stored = stored;
        var (before, now) = (_shown, WithWaiting(waiting));
        if (Tree.Same(before, now))
            return;
        _shown = now;
        Next(before, now);
    }

    public void Fail(Exception? error) => Raise(new DatabaseEvent(
        null,
        error as CloudException ?? new CloudException(CloudError.Unknown, error?.Message ?? "Unknown error", error)));

    protected abstract void First(object? value);

    protected abstract void Next(object? before, object? value);

    protected void Raise(object? value, params ReadOnlySpan<string> below) =>
        Raise(new DatabaseEvent(new DataSnapshot(new DatabaseReference(database, [.. path, .. below]), value), null));

    private void Raise(DatabaseEvent what) => database.Post(() =>
    {
        if (!_isRemoved)
            handler(what);
    });

    private object? WithWaiting(IReadOnlyList<IReadOnlyList<NodeWrite>> waiting) =>
        Tree.After(Stored, path, waiting.SelectMany(static writes => writes));
}
