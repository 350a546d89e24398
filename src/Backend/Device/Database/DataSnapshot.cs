namespace Backend;

/// <summary>The value of a node at one moment.</summary>
public sealed class DataSnapshot
{
    private readonly object? _value;

    internal DataSnapshot(DatabaseReference reference, object? value, bool isFresh = true) =>
        (Reference, _value, IsFresh) = (reference, value, isFresh);

    public DatabaseReference Reference { get; }

    public string? Key => Reference.Key;

    /// <summary>Whether the value comes from the cloud, and not only from this device's copy.</summary>
    public bool IsFresh { get; }

    /// <summary>The paths of children that were not read.</summary>
    public IReadOnlyList<string> ExcludedPaths { get; init; } = [];

    public bool Exists => _value is not null;

    /// <summary>A copy of the value: text, boolean, 64-bit whole number, double, list or map; null if the node doesn't
    /// exist. The caller may change it.</summary>
    public object? Value => Tree.Copy(_value);

    /// <summary>The value itself, which the caller must not change. Saves copying years of progress.</summary>
    public object? SharedValue => _value;

    public bool HasChildren => Tree.Children(_value).Any();

    /// <summary>The children by name: whole numbers by value, then texts in ordinal order.</summary>
    public IEnumerable<DataSnapshot> Children =>
        Tree.Children(_value).Select(c => new DataSnapshot(Reference.Child(c.Key), c.Value));

    /// <summary>Passes all values to a reader, and returns its result.</summary>
    public object? ReadWith(INodeReader reader)
    {
        RowValueReader.Add(reader, "", _value);
        return reader.End();
    }

    public string? GetRawJsonValue() => Exists ? TreeWriter.ToText(_value) : null;

    public bool HasChild(string path) => Child(path).Exists;

    /// <summary>Returns a snapshot without the child at a path.</summary>
    public DataSnapshot Without(string path)
    {
        var rest = Tree.Apply(_value, [], [new(NodePath.Split(path), null)]);
        return new(Reference, rest, IsFresh) { ExcludedPaths = ExcludedPaths };
    }

    public DataSnapshot Child(string path) => new(Reference.Child(path), Tree.At(_value, NodePath.Split(path)));
}
