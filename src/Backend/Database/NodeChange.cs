namespace Backend;

/// A node that gets another value, and what it held before as far as the writer knows.
internal readonly record struct NodeChange(string[] Path, object? Known, object? Value)
{
    /// Entry by entry, as far as both sides are maps.
    public static IEnumerable<NodeChange> Between(string[] path, object? known, object? value)
    {
        if (known is not (null or SortedDictionary<string, object>) ||
            value is not (null or SortedDictionary<string, object>) || known is null && value is null)
            return Tree.Same(known, value) ? [] : [new(path, known, value)];
        return Tree.Children(known).Concat(Tree.Children(value)).Select(static child => child.Key).Distinct()
            .SelectMany(name => Between([.. path, name], Tree.At(known, [name]), Tree.At(value, [name])));
    }

    public static List<object?> ToData(IEnumerable<NodeChange> changes) =>
    [
        .. changes.Select(static c => CallData.Of(
            ("path", NodePath.Join(c.Path)), ("known", c.Known), ("value", c.Value))),
    ];

    public static IEnumerable<NodeChange> FromData(object? data) =>
        Tree.Children(data).Select(static item => new CallData(item.Value))
            .Select(static c => new NodeChange(NodePath.Split(c.Text("path")), c["known"], c["value"]));
}
