namespace Backend;

/// <summary>A new value for a node, with the value that the writer knew before.</summary>
/// <param name="ContainingMap">The path of the outermost map that has changed and contains the node, if it existed
/// before; otherwise null. If another device has removed the map, the change is skipped.</param>
internal readonly record struct NodeChange(
    string[] Path, object? KnownValue, object? Value, string[]? ContainingMap = null)
{
    /// <summary>Returns the differences between two values. Maps on both sides are compared entry by entry; an entry on
    /// one side only is a single change.</summary>
    public static IEnumerable<NodeChange> FindDifferences(string[] path, object? oldValue, object? value) =>
        new NodeChange(path, oldValue, value).Parts ?? Differences(path, oldValue, value, entry: null);

    /// <summary>This change split into its entries; null if one side is neither a map nor null.</summary>
    public IEnumerable<NodeChange>? Parts =>
        KnownValue is null or SortedDictionary<string, object> && Value is null or SortedDictionary<string, object>
            ? DifferencesInside(Path, KnownValue, Value, ContainingMap)
            : null;

    public static List<object?> ToData(IEnumerable<NodeChange> changes) =>
    [
        .. changes.Select(static c => CallData.CreateMap(
            ("path", NodePath.Join(c.Path)), ("known", c.KnownValue), ("value", c.Value),
            ("entry", c.ContainingMap is null ? null : NodePath.Join(c.ContainingMap)))),
    ];

    public static IEnumerable<NodeChange> FromData(object? data) =>
        Tree.Children(data).Select(static item => new CallData(item.Value))
            .Select(static c => new NodeChange(
                NodePath.Split(c.GetText("path")), c["known"], c["value"],
                c["entry"] is string entry ? NodePath.Split(entry) : null));

    /// <summary>Returns the node's value after this change. If another device has changed the node since, the other
    /// device's value stays, unless this change has the last word. Lists of texts, such as the songs of a playlist, are
    /// merged.</summary>
    public object? ApplyTo(object? currentValue, bool hasLastWord)
    {
        if (Tree.AreEqual(currentValue, KnownValue))
            return Value;
        var (first, second) = hasLastWord ? (Value, currentValue) : (currentValue, Value);
        if (TextsOf(KnownValue) is not { } oldTexts || TextsOf(first) is not { } firstTexts
            || TextsOf(second) is not { } secondTexts)
        {
            return first;
        }

        // A set, since other calls wait and a stranger's lists may be long.
        HashSet<string> removed = [.. oldTexts.Except(secondTexts)];
        var added = secondTexts.Except(firstTexts).Except(oldTexts);
        return Tree.Normalise(firstTexts.Where(name => !removed.Contains(name)).Concat(added));
    }

    private static IEnumerable<NodeChange> DifferencesInside(
        string[] path, object? oldValue, object? value, string[]? entry) =>
        Tree.Children(oldValue).Concat(Tree.Children(value)).Select(static child => child.Key).Distinct()
            .SelectMany(name => Differences([.. path, name], Tree.At(oldValue, [name]), Tree.At(value, [name]), entry));

    private static IEnumerable<NodeChange> Differences(
        string[] path, object? oldValue, object? value, string[]? entry) =>
        Tree.AreEqual(oldValue, value) ? []
        : oldValue is SortedDictionary<string, object> && value is SortedDictionary<string, object>
            ? DifferencesInside(path, oldValue, value, entry ?? path)
        : [new(path, oldValue, value, entry)];

    /// <summary>Returns a list of texts; empty for null, and null for any other value.</summary>
    private static List<string>? TextsOf(object? value)
    {
        if (value is null)
            return [];
        var items = value as IReadOnlyList<object?>;
        return items?.All(static item => item is string) == true ? [.. items.Cast<string>()] : null;
    }
}
