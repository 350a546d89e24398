namespace Backend;

/// <summary>A device that listens to a node.</summary>
internal sealed class Subscription(NodeTree database, Caller caller, long id, string[] path)
{
    public const string Changed = "node";
    public const string Refused = "refused";

    public NodeTree Database => database;

    public Caller Caller => caller;

    /// <summary>The device's own number for it.</summary>
    public long Id => id;

    public string[] Path => path;

    /// <summary>What a commit means for this node: replaced as a whole by what was written above it or at it, or
    /// changed below.</summary>
    public void Hear(IReadOnlyList<NodeWrite> writes) => Tell(
        from write in writes
        where NodePath.Touch(write.Path, Path)
        select write.Path.Length <= Path.Length
            ? new NodeWrite([], Tree.At(write.Value, Path.AsSpan(write.Path.Length)))
            : write with { Path = write.Path[Path.Length..] });

    public void HearAnew(object? value) => Tell([new([], value)]);

    public void Refuse(CloudException error) =>
        Caller.Tell(Refused, CallData.Of(("id", Id), ("message", error.Message)));

    private void Tell(IEnumerable<NodeWrite> writes) =>
        Caller.Tell(Changed, CallData.Of(("id", Id), ("writes", NodeWrite.ToData(writes))));
}
