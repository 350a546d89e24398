using System.Text;

namespace Backend;

/// <summary>Builds the value of a node, as described at <see cref="Tree"/>, from its rows in the database.</summary>
internal sealed class RowTreeBuilder : IRowReader
{
    /// <summary>The maps above the last row, each with the length of its path.</summary>
    private readonly Stack<(int Length, SortedDictionary<string, object> Map)> _openMaps = [];
    private readonly RowJsonParser _json = new();
    private char[] _lastPath = new char[256];

    public RowTreeBuilder() => _openMaps.Push((0, Value));

    public SortedDictionary<string, object> Value { get; } = new(Tree.KeyOrder);

    /// <summary>Adds a page of rows, which is a list of alternating paths and values.</summary>
    public void Add(object? page)
    {
        foreach (var row in Tree.Children(page).Select(static text => (string)text.Value).Chunk(2))
            Add(row[0], Encoding.UTF8.GetBytes(row[1]));
    }

    public void Add(ReadOnlySpan<char> path, ReadOnlySpan<byte> values)
    {
        while (!IsWithin(path, _lastPath.AsSpan(0, _openMaps.Peek().Length)))
            _openMaps.Pop();
        if (path.Length > _lastPath.Length)
            _lastPath = new char[2 * path.Length];
        path.CopyTo(_lastPath);
        while (_openMaps.Peek() is var (length, above) && length < path.Length)
        {
            var name = NextNameIndex(length);
            var end = path[name..].IndexOf('/') is var next and >= 0 ? name + next : path.Length;
            SortedDictionary<string, object> map = new(Tree.KeyOrder);
            above[path[name..end].ToString()] = map;
            _openMaps.Push((end, map));
        }

        _json.AddTo(_openMaps.Peek().Map, values);
    }

    /// <summary>Returns the index at which the next name begins, after a path of this length.</summary>
    public static int NextNameIndex(int length) => length == 0 ? 0 : length + 1;

    public static bool IsWithin(ReadOnlySpan<char> path, ReadOnlySpan<char> above) =>
        path.Length == above.Length ? path.SequenceEqual(above) : IsBelow(path, above);

    public static bool IsBelow(ReadOnlySpan<char> path, ReadOnlySpan<char> above) =>
        above.Length == 0 || (path.Length > above.Length && path[above.Length] == '/' && path.StartsWith(above));
}
