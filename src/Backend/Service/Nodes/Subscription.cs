namespace Backend;

/// <summary>The cloud's side of a listener: a device that is notified of changes of a node.</summary>
internal sealed class Subscription(
    TreeSubscriptions owner, Caller caller, long id, string[] path, long commitCountAtRead)
{
    /// <summary>Whether the device was told to read the node again, and hasn't begun to.</summary>
    private bool _isOutdated;

    /// <summary>The collection that contains this subscription.</summary>
    public TreeSubscriptions Owner => owner;

    public Caller Caller => caller;

    /// <summary>The id that the device has given to the subscription.</summary>
    public long Id => id;

    public string[] Path => path;

    /// <summary>The number of commits that the tree had processed when the device has read the node.</summary>
    public long CommitCountAtRead => commitCountAtRead;

    /// <summary>The approximate size of the subscription in memory, in bytes.</summary>
    public int Size { get; } = 300 + path.Sum(static name => 32 + 2 * name.Length);

    /// <summary>Returns the writes of a commit that concern a node, with relative paths. A write at or above the node
    /// replaces it as a whole.</summary>
    public static SharedList ChangesOf(string[] path, IReadOnlyList<NodeWrite> writes) => new(NodeWrite.ToData(
        from write in writes
        where NodePath.Overlap(write.Path, path)
        select write.Path.Length <= path.Length
            ? new NodeWrite([], Tree.At(write.Value, path.AsSpan(write.Path.Length)))
            : write with { Path = write.Path[path.Length..] }));

    /// <summary>Notifies the device of changes. If it hasn't received the earlier ones yet, it has to read the node
    /// again, and isn't notified until then.</summary>
    /// <param name="changes">The changes, which all listeners of the node share. Null if the device has to read the
    /// node again.</param>
    public void Send(SharedList? changes)
    {
        if (_isOutdated)
            return;
        _isOutdated = changes is null || Caller.IsBehind();
        if (_isOutdated)
            Caller.Send(Notifications.Missed, CallData.CreateMap(("id", Id)));
        else
            Caller.Send(Notifications.Changed, CallData.CreateMap(("id", Id), ("writes", changes)));
    }

    /// <summary>Called when the device has begun to read the node again.</summary>
    public void OnRead() => _isOutdated = false;

    public void SendRefused(CloudException error) =>
        Caller.Send(Notifications.Refused, CallData.CreateMap(("id", Id), ("message", error.Message)));

    /// <summary>Returns the length of a notification in characters.</summary>
    public static int LengthOf(object? notification) =>
        new CallData(notification)["writes"] is SharedList writes ? writes.Length : Tree.EstimateLength(notification);
}
