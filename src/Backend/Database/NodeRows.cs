namespace Backend;

/// <summary>Makes a value of the rows that it is kept in.</summary>
internal static class NodeRows
{
    /// <param name="rows">Sorted, so that all that is below a path stands together. One without a value marks a
    /// list.</param>
    public static object? Join(IReadOnlyList<(string Path, object? Value)> rows)
    {
        HashSet<string> lists = [.. rows.Where(static row => row.Value is null).Select(static row => row.Path)];
        var marked = lists.GetAlternateLookup<ReadOnlySpan<char>>();

        // The maps that the present row is in, from the root down, and how much of its path leads there.
        Stack<(int Length, SortedDictionary<string, object> Map)> open = [];
        open.Push((0, new(Tree.KeyOrder)));
        var present = "";
        // Thousands of entries have the same few names in them.
        HashSet<string> names = [];
        var known = names.GetAlternateLookup<ReadOnlySpan<char>>();
        foreach (var (path, value) in rows)
        {
            if (value is null)
                continue;
            while (!IsBelow(path, present.AsSpan(0, open.Peek().Length)))
                Close();
            present = path;
            while (path.IndexOf('/', NameIn(open.Peek().Length)) is var end and >= 0)
                open.Push((end, new(Tree.KeyOrder)));
            open.Peek().Map[NameOf(path.AsSpan(NameIn(open.Peek().Length)))] = value;
        }

        while (open.Count > 1)
            Close();
        var root = open.Pop().Map;
        return root.Count == 0 ? null : Finish("", root);

        string NameOf(ReadOnlySpan<char> name)
        {
            if (!known.TryGetValue(name, out var same))
                names.Add(same = name.ToString());
            return same;
        }

        void Close()
        {
            var (length, map) = open.Pop();
            var (above, outer) = open.Peek();
            outer[present[NameIn(above)..length]] = Finish(present.AsSpan(0, length), map);
        }

        object Finish(ReadOnlySpan<char> path, SortedDictionary<string, object> map) =>
            marked.Contains(path) ? Tree.AsList(map) ?? (object)map : map;
    }

    /// <summary>Where the name begins that follows a path of this length.</summary>
    private static int NameIn(int length) => length == 0 ? 0 : length + 1;

    private static bool IsBelow(string path, ReadOnlySpan<char> above) =>
        above.Length == 0 || path.Length > above.Length && path[above.Length] == '/' && path.AsSpan().StartsWith(above);
}
