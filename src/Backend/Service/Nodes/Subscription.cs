using System.Text;

namespace Backend;

/// <summary>The cloud's side of a listener: a device that is notified of changes of a node.</summary>
internal sealed class Subscription(
    TreeSubscriptions owner, Caller caller, long id, string[] path, long commitCountAtRead)
{
    /// <summary>The name of the notification with the changes of a node.</summary>
    public const string Changed = "node";

    /// <summary>The name of the notification that the device's user may no longer read the node.</summary>
    public const string Refused = "refused";

    /// <summary>The name of the notification after which the device has to read the node again.</summary>
    public const string Missed = "missed";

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
            Caller.Send(Missed, CallData.CreateMap(("id", Id)));
        else
            Caller.Send(Changed, CallData.CreateMap(("id", Id), ("writes", changes)));
    }

    /// <summary>Called when the device has begun to read the node again.</summary>
    public void OnRead() => _isOutdated = false;

    public void SendRefused(CloudException error) =>
        Caller.Send(Refused, CallData.CreateMap(("id", Id), ("message", error.Message)));

    /// <summary>Returns the length of a notification in characters.</summary>
    public static int LengthOf(object? notification) =>
        new CallData(notification)["writes"] is SharedList writes ? writes.Length : Tree.EstimateLength(notification);
}

/// <summary>A list that is sent to many devices, and serialised only once.</summary>
internal sealed class SharedList : List<object?>
{
    private readonly Lazy<byte[]> _json;
    private int _length;

    public SharedList(IEnumerable<object?> items)
        : base(items) => _json = new(() => Encoding.UTF8.GetBytes(TreeWriter.ToText(this)));

    /// <summary>The list as JSON. Can be called from any thread.</summary>
    public byte[] Json => _json.Value;

    /// <summary>The approximate length in characters.</summary>
    public int Length => _length > 0 ? _length : _length = Tree.EstimateLength(this);
}
