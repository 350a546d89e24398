namespace Backend;

/// What a node held at one moment.
public sealed class DataSnapshot
{
    internal DataSnapshot(DatabaseReference reference, object? value) => (Reference, Value) = (reference, value);

    public DatabaseReference Reference { get; }

    public string? Key => Reference.Key;

    public bool Exists => Value is not null;

    /// Text, boolean, 64-bit whole number, double, list or map; none if there is no such node.
    public object? Value { get; }

    public string? GetRawJsonValue() => Exists ? Tree.ToJson(Value).ToJson() : null;

    /// In a stable order: whole numbers by value, then texts by ordinal.
    public IEnumerable<DataSnapshot> Children =>
        Tree.Children(Value).Select(c => new DataSnapshot(Reference.Child(c.Key), c.Value));

    public bool HasChildren => Tree.Children(Value).Any();

    public bool HasChild(string path) => Child(path).Exists;

    public DataSnapshot Child(string path) => new(Reference.Child(path), Tree.At(Value, NodePath.Split(path)));
}
