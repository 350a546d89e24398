namespace Backend;

/// <summary>Finds items by their path, or by any path above or below it. The memory for an item doesn't grow with the
/// depth of its path.</summary>
internal sealed class PathIndex<T>
{
    /// <summary>A set for each path, since thousands of items may share one and be removed together.</summary>
    private readonly Dictionary<string, HashSet<T>> _at = [];

    private readonly SortedSet<string> _paths = new(StringComparer.Ordinal);

    public IEnumerable<T> All => _at.Values.SelectMany(static things => things);

    public void Add(ReadOnlySpan<string> path, T thing)
    {
        var at = NodePath.Join(path);
        if (!_at.TryGetValue(at, out var things))
        {
            _at[at] = things = [];
            _paths.Add(at);
        }

        things.Add(thing);
    }

    public void Remove(ReadOnlySpan<string> path, T thing)
    {
        var at = NodePath.Join(path);
        if (!_at.TryGetValue(at, out var things) || !things.Remove(thing) || things.Count > 0)
            return;
        _at.Remove(at);
        _paths.Remove(at);
    }

    public IReadOnlyCollection<T> At(string path) => _at.TryGetValue(path, out var things) ? things : [];

    /// <summary>Returns the paths that have items: the given one, and those above and below it.</summary>
    public IEnumerable<string> Overlapping(string[] path)
    {
        if (path.Length == 0)
            return _paths;
        var at = NodePath.Join(path);
        return Enumerable.Range(0, path.Length + 1).Select(length => NodePath.Join(path.AsSpan(0, length)))
            .Where(_at.ContainsKey)
            .Concat(_paths.GetViewBetween(at + "/", at + "0").Where(below => NodeRows.IsBelow(below, at)));
    }
}
