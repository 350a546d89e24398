namespace Backend;

/// A node that gets another value, and what it held before as far as the writer knows.
/// <param name="IsPart">
/// Of an entry that was there before. Once somebody has removed that, its parts are nothing.
/// </param>
internal readonly record struct NodeChange(string[] Path, object? Known, object? Value, bool IsPart = false)
{
    /// Entry by entry, as far as both sides are maps. An entry comes and goes as a whole.
    public static IEnumerable<NodeChange> Between(string[] path, object? known, object? value) =>
        known is null or SortedDictionary<string, object> && value is null or SortedDictionary<string, object>
            ? Inside(path, known, value, arePart: false)
            : Of(path, known, value, isPart: false);

    private static IEnumerable<NodeChange> Inside(string[] path, object? known, object? value, bool arePart) =>
        Tree.Children(known).Concat(Tree.Children(value)).Select(static child => child.Key).Distinct()
            .SelectMany(name => Of([.. path, name], Tree.At(known, [name]), Tree.At(value, [name]), arePart));

    private static IEnumerable<NodeChange> Of(string[] path, object? known, object? value, bool isPart) =>
        Tree.Same(known, value) ? []
        : known is SortedDictionary<string, object> && value is SortedDictionary<string, object>
            ? Inside(path, known, value, arePart: true)
        : [new(path, known, value, isPart)];

    public static List<object?> ToData(IEnumerable<NodeChange> changes) =>
    [
        .. changes.Select(static c => CallData.Of(
            ("path", NodePath.Join(c.Path)), ("known", c.Known), ("value", c.Value), ("isPart", c.IsPart))),
    ];

    public static IEnumerable<NodeChange> FromData(object? data) =>
        Tree.Children(data).Select(static item => new CallData(item.Value))
            .Select(static c => new NodeChange(
                NodePath.Split(c.Text("path")), c["known"], c["value"], c["isPart"] is true));
}
