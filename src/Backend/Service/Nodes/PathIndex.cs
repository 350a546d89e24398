namespace Backend;

/// <summary>A collection of items with paths. It finds the items at a path, and those above and below it. The memory
/// for an item doesn't grow with the depth of its path.</summary>
internal sealed class PathIndex<T>
{
    /// <summary>A set for each path, since thousands of items may share one and be removed together.</summary>
    private readonly Dictionary<string, HashSet<T>> _itemsByPath = [];

    private readonly SortedSet<string> _paths = new(StringComparer.Ordinal);

    /// <summary>Longer than any path, of the last character.</summary>
    private static readonly string AfterAllPaths = new(char.MaxValue, 1000);

    public void Add(ReadOnlySpan<string> path, T item)
    {
        var key = NodePath.Join(path);
        if (!_itemsByPath.TryGetValue(key, out var items))
        {
            _itemsByPath[key] = items = [];
            _paths.Add(key);
        }

        items.Add(item);
    }

    public void Remove(ReadOnlySpan<string> path, T item)
    {
        var key = NodePath.Join(path);
        if (!_itemsByPath.TryGetValue(key, out var items) || !items.Remove(item) || items.Count > 0)
            return;
        _itemsByPath.Remove(key);
        _paths.Remove(key);
    }

    public IReadOnlyCollection<T> ItemsAt(string path) => _itemsByPath.TryGetValue(path, out var items) ? items : [];

    /// <summary>Returns the paths that have items: the given ones, and those above and below them.</summary>
    public IEnumerable<string> FindOverlapping(IReadOnlyCollection<string[]> paths)
    {
        if (paths.Count == 1)
            return FindOverlapping(paths.First());
        // What lies below another one has no further paths below it, so that they are searched only once.
        List<string[]> outermost = [];
        foreach (var path in paths.OrderBy(static path => NodePath.Join(path) + "/", StringComparer.Ordinal))
        {
            if (outermost.Count == 0 || !NodePath.Overlap(outermost[^1], path))
                outermost.Add(path);
        }

        return outermost.SelectMany(FindOverlapping).Distinct();
    }

    /// <summary>Returns the paths that have items: the given one, and those above it.</summary>
    public IEnumerable<string> FindAbove(string[] path) =>
        Enumerable.Range(0, path.Length + 1).Select(length => NodePath.Join(path.AsSpan(0, length)))
            .Where(_itemsByPath.ContainsKey);

    /// <summary>Returns the paths below a given one that have items, in order.</summary>
    /// <param name="after">The path to begin after; empty for the first one.</param>
    public IEnumerable<string> FindBelow(string path, string after = "")
    {
        // "0" follows "/", so the range has all paths below this one.
        var (first, end) = path.Length == 0 ? ("", AfterAllPaths) : (path + "/", path + "0");
        return _paths.GetViewBetween(after.Length == 0 ? first : after + '\0', end)
            .Where(below => below.Length > 0 && RowTreeBuilder.IsBelow(below, path));
    }

    private IEnumerable<string> FindOverlapping(string[] path) =>
        FindAbove(path).Concat(FindBelow(NodePath.Join(path)));
}
