namespace Backend;

/// <summary>A node that gets another value, and what it held before as far as the writer knows.</summary>
/// <param name="Entry">
/// Where that is a part of one that was there before. Once somebody has removed that, its parts are nothing.
/// </param>
internal readonly record struct NodeChange(string[] Path, object? Known, object? Value, string[]? Entry = null)
{
    /// <summary>Entry by entry, as far as both sides are maps. An entry comes and goes as a whole.</summary>
    public static IEnumerable<NodeChange> Between(string[] path, object? known, object? value) =>
        new NodeChange(path, known, value).Parts ?? Of(path, known, value, entry: null);

    /// <summary>The same, entry by entry. Null where one side is no map.</summary>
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

    /// <summary>What the node holds afterwards. Where somebody else has changed it since, theirs stays unless this
    /// change has the last word. Of a list of names, such as a playlist's songs, both keep what they have
    /// added.</summary>
    public object? On(object? present, bool hasLastWord)
    {
        if (Tree.Same(present, Known))
            return Value;
        var (first, second) = hasLastWord ? (Value, present) : (present, Value);
        if (Names(Known) is not { } known || Names(first) is not { } own || Names(second) is not { } other)
            return first;
        // Others wait, and a stranger's lists may be long.
        HashSet<string> removed = [.. known.Except(other)];
        return Tree.Normalise(own.Where(name => !removed.Contains(name)).Concat(other.Except(own).Except(known)));
    }

    private static IEnumerable<NodeChange> Inside(string[] path, object? known, object? value, string[]? entry) =>
        Tree.Children(known).Concat(Tree.Children(value)).Select(static child => child.Key).Distinct()
            .SelectMany(name => Of([.. path, name], Tree.At(known, [name]), Tree.At(value, [name]), entry));

    private static IEnumerable<NodeChange> Of(string[] path, object? known, object? value, string[]? entry) =>
        Tree.Same(known, value) ? []
        : known is SortedDictionary<string, object> && value is SortedDictionary<string, object>
            ? Inside(path, known, value, entry ?? path)
        : [new(path, known, value, entry)];

    /// <summary>A list without items is nothing. None if it is no such list.</summary>
    private static List<string>? Names(object? list) =>
        list is null ? [] : list is IReadOnlyList<object?> items && items.All(static i => i is string)
            ? [.. items.Cast<string>()] : null;
}
