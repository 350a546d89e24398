namespace Backend;

/// <summary>Makes a value of the rows that it is kept in. They come sorted, so that all that is below a path stands
/// together.</summary>
internal sealed class NodeRows : INodeReader
{
    /// <summary>The maps that the last row is in, from the root down, and how much of its path leads there.</summary>
    private readonly Stack<(int Length, SortedDictionary<string, object> Map)> _open = [];
    private readonly HashSet<string>.AlternateLookup<ReadOnlySpan<char>> _lists = Texts();

    /// <summary>Thousands of entries have the same few names in them.</summary>
    private readonly HashSet<string>.AlternateLookup<ReadOnlySpan<char>> _names = Texts();
    private char[] _last = new char[256];
    private int _missing = Tree.MostMissing;

    public NodeRows() => _open.Push((0, new(Tree.KeyOrder)));

    public static object? Join(IEnumerable<(string Path, object? Value)> rows)
    {
        var missing = Tree.MostMissing;
        return Join(rows, ref missing);
    }

    /// <param name="missing">How many items may still be missing in lists.</param>
    public static object? Join(IEnumerable<(string Path, object? Value)> rows, ref int missing)
    {
        NodeRows all = new() { _missing = missing };
        foreach (var (path, value) in rows)
            all.Add(path, value);
        var joined = all.End();
        missing = all._missing;
        return joined;
    }

    public void Add(ReadOnlySpan<char> path, NodeValue value) => Add(path, value.Content);

    /// <param name="value">None marks a list, whose items follow.</param>
    public void Add(ReadOnlySpan<char> path, object? value)
    {
        if (value is null)
        {
            _lists.Add(path);
            return;
        }

        while (!IsBelow(path, _last.AsSpan(0, _open.Peek().Length)))
            Close();
        if (path.Length > _last.Length)
            _last = new char[2 * path.Length];
        path.CopyTo(_last);
        var name = NameIn(_open.Peek().Length);
        while (path[name..].IndexOf('/') is var length and >= 0)
        {
            _open.Push((name + length, new(Tree.KeyOrder)));
            name += length + 1;
        }

        _open.Peek().Map[Share(path[name..])] = value;
    }

    public object? End()
    {
        while (_open.Count > 1)
            Close();
        var root = _open.Pop().Map;
        return root.Count == 0 ? null : Finish("", root);
    }

    private static HashSet<string>.AlternateLookup<ReadOnlySpan<char>> Texts() =>
        new HashSet<string>().GetAlternateLookup<ReadOnlySpan<char>>();

    private string Share(ReadOnlySpan<char> name)
    {
        _names.Add(name);
        return _names.TryGetValue(name, out var same) ? same : name.ToString();
    }

    private void Close()
    {
        var (length, map) = _open.Pop();
        var (above, outer) = _open.Peek();
        outer[_last.AsSpan()[NameIn(above)..length].ToString()] = Finish(_last.AsSpan(0, length), map);
    }

    private object Finish(ReadOnlySpan<char> path, SortedDictionary<string, object> map) =>
        _lists.Contains(path) ? Tree.AsList(map, ref _missing) ?? (object)map : map;

    /// <summary>Where the name begins that follows a path of this length.</summary>
    public static int NameIn(int length) => length == 0 ? 0 : length + 1;

    public static bool IsBelow(ReadOnlySpan<char> path, ReadOnlySpan<char> above) =>
        above.Length == 0 || path.Length > above.Length && path[above.Length] == '/' && path.StartsWith(above);
}
