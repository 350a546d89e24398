namespace Backend;

/// <summary>A collection of items with paths. It finds the items at a path, and those above and below it. The memory
/// for an item doesn't grow with the depth of its path.</summary>
internal sealed class PathIndex<T>
{
    /// <summary>A set for each path, since thousands of items may share one and be removed together.</summary>
    private readonly Dictionary<string, HashSet<T>> _itemsByPath = [];

    private readonly SortedSet<string> _paths = new(StringComparer.Ordinal);

    public IEnumerable<string> Paths => _paths;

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

    private IEnumerable<string> FindOverlapping(string[] path)
    {
        if (path.Length == 0)
            return _paths;
        var key = NodePath.Join(path);
        return Enumerable.Range(0, path.Length + 1).Select(length => NodePath.Join(path.AsSpan(0, length)))
            .Where(_itemsByPath.ContainsKey)
            // "0" follows "/", so the range has all paths below this one.
            .Concat(_paths.GetViewBetween(key + "/", key + "0").Where(below => RowTreeBuilder.IsBelow(below, key)));
    }
}
