namespace Backend;

/// <summary>A new value for a node, with the value that the writer knew before.</summary>
/// <param name="Entry">The path of the map that contains the node, if it existed before. If another device has removed
/// it, the change is skipped.</param>
internal readonly record struct NodeChange(string[] Path, object? Known, object? Value, string[]? Entry = null)
{
    /// <summary>Returns the differences between two values. Maps on both sides are compared entry by entry; an entry on
    /// one side only is a single change.</summary>
    public static IEnumerable<NodeChange> Between(string[] path, object? known, object? value) =>
        new NodeChange(path, known, value).Parts ?? Of(path, known, value, entry: null);

    /// <summary>This change split into its entries; null if one side is neither a map nor null.</summary>
    public IEnumerable<NodeChange>? Parts =>
        Known is null or SortedDictionary<string, object> && Value is null or SortedDictionary<string, object>
            ? Inside(Path, Known, Value, Entry)
            : null;

    public static List<object?> ToData(IEnumerable<NodeChange> changes) =>
    [
        .. changes.Select(static c => CallData.Of(
            ("path", NodePath.Join(c.Path)), ("known", c.Known), ("value", c.Value),
            ("entry", c.Entry is null ? null : NodePath.Join(c.Entry)))),
    ];

    public static IEnumerable<NodeChange> FromData(object? data) =>
        Tree.Children(data).Select(static item => new CallData(item.Value))
            .Select(static c => new NodeChange(
                NodePath.Split(c.Text("path")), c["known"], c["value"],
                c["entry"] is string entry ? NodePath.Split(entry) : null));

    /// <summary>Returns the node's value after this change. If another device has changed it since, that value stays,
    /// unless this change has the last word. Lists of texts, such as the songs of a playlist, are merged.</summary>
    public object? On(object? present, bool hasLastWord)
    {
        if (Tree.Same(present, Known))
            return Value;
        var (first, second) = hasLastWord ? (Value, present) : (present, Value);
        if (Names(Known) is not { } known || Names(first) is not { } own
            || Names(second) is not { } other)
        {
            return first;
        }

        // A set, since other calls wait and a stranger's lists may be long.
        HashSet<string> removed = [.. known.Except(other)];
        var added = other.Except(own).Except(known);
        return Tree.Normalise(own.Where(name => !removed.Contains(name)).Concat(added));
    }

    private static IEnumerable<NodeChange> Inside(
        string[] path, object? known, object? value, string[]? entry) =>
        Tree.Children(known).Concat(Tree.Children(value)).Select(static child => child.Key).Distinct()
            .SelectMany(name => Of([.. path, name], Tree.At(known, [name]), Tree.At(value, [name]), entry));

    private static IEnumerable<NodeChange> Of(string[] path, object? known, object? value, string[]? entry) =>
        Tree.Same(known, value) ? []
        : known is SortedDictionary<string, object> && value is SortedDictionary<string, object>
            ? Inside(path, known, value, entry ?? path)
        : [new(path, known, value, entry)];

    /// <summary>Returns a list of texts; empty for null, and null for any other value.</summary>
    private static List<string>? Names(object? value)
    {
        if (value is null)
            return [];
        var items = value as IReadOnlyList<object?>;
        return items?.All(static item => item is string) == true ? [.. items.Cast<string>()] : null;
    }
}
