using System.Text;

namespace Backend;

/// <summary>A device that listens to a node.</summary>
internal sealed class Subscription(NodeTree database, Caller caller, long id, string[] path)
{
    public const string Changed = "node";
    public const string Refused = "refused";

    /// <summary>More has happened than can be told.</summary>
    public const string Missed = "missed";

    public NodeTree Database => database;

    public Caller Caller => caller;

    /// <summary>The device's own number for it.</summary>
    public long Id => id;

    public string[] Path => path;

    /// <summary>The last commit that the tree had heard of when the device read the node.</summary>
    public long Since { get; set; }

    /// <summary>Bytes that it takes, about.</summary>
    public int Size { get; } = 300 + path.Sum(static name => 32 + 2 * name.Length);

    /// <summary>What a commit means for a node: replaced as a whole by what was written above it or at it, or changed
    /// below.</summary>
    public static SharedList NewsOf(string[] path, IReadOnlyList<NodeWrite> writes) => new(NodeWrite.ToData(
        from write in writes
        where NodePath.Touch(write.Path, path)
        select write.Path.Length <= path.Length
            ? new NodeWrite([], Tree.At(write.Value, path.AsSpan(write.Path.Length)))
            : write with { Path = write.Path[path.Length..] }));

    /// <param name="news">The same for all who listen to this node.</param>
    public void Hear(SharedList news) => Caller.Tell(Changed, CallData.Of(("id", Id), ("writes", news)));

    /// <summary>The device has to read the node anew.</summary>
    public void Miss() => Caller.Tell(Missed, CallData.Of(("id", Id)));

    public void Refuse(CloudException error) =>
        Caller.Tell(Refused, CallData.Of(("id", Id), ("message", error.Message)));

    /// <summary>Characters of what a device is told.</summary>
    public static int LengthOf(object? news) =>
        new CallData(news)["writes"] is SharedList writes ? writes.Length : Tree.LengthOf(news);
}

/// <summary>A list that many devices are sent: it is written out once.</summary>
internal sealed class SharedList : List<object?>
{
    private readonly Lazy<byte[]> _json;
    private int _length;

    public SharedList(IEnumerable<object?> items)
        : base(items) => _json = new(() => Encoding.UTF8.GetBytes(Tree.ToJson(this).ToJson()));

    /// <summary>From any thread.</summary>
    public byte[] Json => _json.Value;

    /// <summary>About as many characters as it takes.</summary>
    public int Length => _length > 0 ? _length : _length = Tree.LengthOf(this);
}
