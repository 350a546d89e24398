namespace Backend;

/// <summary>Splits long values and writes into several calls, so that the cloud answers other devices in
/// between.</summary>
internal static class NodeChunks
{
    /// <summary>The length of a call in characters, of which many take several bytes. A longer text or list isn't
    /// split.</summary>
    private const int MaxLength = 16 << 10;

    /// <summary>Splits a map into several with fewer entries.</summary>
    public static IEnumerable<(string[] Path, object Value)> Split(string[] path, object value)
    {
        if (value is not SortedDictionary<string, object> map || Tree.EstimateLength(value) <= MaxLength)
        {
            yield return (path, value);
            yield break;
        }

        SortedDictionary<string, object> chunk = new(Tree.KeyOrder);
        var size = 0;
        foreach (var (name, child) in map)
        {
            var childLength = name.Length + Tree.EstimateLength(child);
            if (childLength > MaxLength)
            {
                foreach (var inner in Split([.. path, name], child))
                    yield return inner;
                continue;
            }

            if (size + childLength > MaxLength)
            {
                yield return (path, chunk);
                (chunk, size) = (new(Tree.KeyOrder), 0);
            }

            chunk[name] = child;
            size += childLength;
        }

        if (chunk.Count > 0)
            yield return (path, chunk);
    }

    /// <summary>Groups writes into calls, and splits the long ones.</summary>
    public static IEnumerable<List<NodeWrite>> Split(IEnumerable<NodeWrite> writes) => Group(
        writes.SelectMany(static write => IsLong(write.Value)
            // Remove the old node first.
            ? Split(write.Path, write.Value!).SelectMany(ToWrites).Prepend(write with { Value = null })
            : [write]),
        static write => Tree.EstimateLength(write.Value));

    public static IEnumerable<List<NodeChange>> Split(IEnumerable<NodeChange> changes) =>
        Group(
            changes.SelectMany(SplitChange),
            static change => Tree.EstimateLength(change.KnownValue) + Tree.EstimateLength(change.Value));

    /// <summary>Writes a map entry by entry, so that it doesn't replace earlier pieces.</summary>
    private static IEnumerable<NodeWrite> ToWrites((string[] Path, object Value) chunk) =>
        chunk.Value is SortedDictionary<string, object> map
            ? map.Select(child => new NodeWrite([.. chunk.Path, child.Key], child.Value))
            : [new(chunk.Path, chunk.Value)];

    private static IEnumerable<NodeChange> SplitChange(NodeChange change) =>
        (IsLong(change.KnownValue) || IsLong(change.Value)) && change.Parts is { } parts
            ? parts.SelectMany(SplitChange)
            : [change];

    private static bool IsLong(object? value) =>
        value is SortedDictionary<string, object> && Tree.EstimateLength(value) > MaxLength;

    private static IEnumerable<List<T>> Group<T>(IEnumerable<T> items, Func<T, int> lengthOf)
    {
        const int pathLength = 100;
        List<T> group = [];
        var length = 0;
        foreach (var item in items)
        {
            var itemLength = pathLength + lengthOf(item);
            if (group.Count > 0 && length + itemLength > MaxLength)
            {
                yield return group;
                (group, length) = ([], 0);
            }

            group.Add(item);
            length += itemLength;
        }

        if (group.Count > 0)
            yield return group;
    }
}
