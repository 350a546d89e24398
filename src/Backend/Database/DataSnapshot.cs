namespace Backend;

/// <summary>What a node held at one moment.</summary>
public sealed class DataSnapshot
{
    private readonly object? _value;

    internal DataSnapshot(DatabaseReference reference, object? value, bool isFresh = true) =>
        (Reference, _value, IsFresh) = (reference, value, isFresh);

    public DatabaseReference Reference { get; }

    public string? Key => Reference.Key;

    /// <summary>The cloud has said so, and not only this device.</summary>
    public bool IsFresh { get; }

    /// <summary>The paths of children that were not read.</summary>
    public IReadOnlyList<string> LeftOut { get; init; } = [];

    public bool Exists => _value is not null;

    /// <summary>Text, boolean, 64-bit whole number, double, list or map; none if there is no such node. Each call gives
    /// a copy of its own, which may be changed.</summary>
    public object? Value => Tree.Copy(_value);

    /// <summary>The same for whoever only reads: years of progress are not copied.</summary>
    public object? SharedValue => _value;

    public bool HasChildren => Tree.Children(_value).Any();

    /// <summary>In a stable order: whole numbers by value, then texts by ordinal.</summary>
    public IEnumerable<DataSnapshot> Children =>
        Tree.Children(_value).Select(c => new DataSnapshot(Reference.Child(c.Key), c.Value));

    /// <summary>Gives it to a reader, and returns what that makes of it.</summary>
    public object? ReadBy(INodeReader reader)
    {
        RowValues.Add(reader, "", _value);
        return reader.End();
    }

    public string? GetRawJsonValue() => Exists ? Tree.ToJson(_value).ToJson() : null;

    public bool HasChild(string path) => Child(path).Exists;

    /// <summary>The rest, for whoever keeps that child elsewhere.</summary>
    public DataSnapshot Without(string path) =>
        new(Reference, Tree.After(_value, [], [new(NodePath.Split(path), null)]), IsFresh) { LeftOut = LeftOut };

    public DataSnapshot Child(string path) => new(Reference.Child(path), Tree.At(_value, NodePath.Split(path)));
}
