namespace Backend;

/// <summary>The arguments of a background read.</summary>
/// <param name="ExcludedPaths">Relative paths of nodes to leave out, one a line.</param>
/// <param name="NewReader">Creates the reader for the values; null returns them as a tree.</param>
internal sealed record BackgroundQuery(string Path, string ExcludedPaths, Func<INodeReader>? NewReader);

/// <summary>A read of a node that runs on a thread and a database connection of its own. It can begin before a caller
/// asks for the result. Writes that happen meanwhile are applied to the result.</summary>
internal sealed class BackgroundRead
{
    /// <summary>How many writes are remembered for a result that no caller has asked for yet.</summary>
    private const int MaxUnclaimedWrites = 1000;

    private readonly Func<Task<object?>> _startReading;
    private readonly BackgroundQuery _query;
    private readonly string[] _path;
    private readonly string[][] _excludedPaths;
    private readonly List<NodeWrite> _laterWrites = [];
    private Task<object?> _readTask;

    public BackgroundRead(SqliteStore store, string tree, BackgroundQuery query)
    {
        (_query, _path) = (query, NodePath.Split(query.Path));
        var excludedPaths = query.ExcludedPaths.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        _excludedPaths = Array.ConvertAll(excludedPaths, excluded => (string[])[.. _path, .. NodePath.Split(excluded)]);
        _startReading = () => store.RunAsync(openStore => Read(openStore, tree, query, excludedPaths));
        _readTask = _startReading();
    }

    /// <summary>Whether the read has begun ahead, and no caller has asked for its result yet.</summary>
    public bool IsUnclaimed { get; set; }

    public bool Matches(BackgroundQuery other) => other == _query;

    /// <summary>Remembers writes that concern the node. Returns false if the result is outdated and no caller has asked
    /// for it yet: then the read isn't repeated.</summary>
    public bool OnWrite(IReadOnlyList<NodeWrite> writes)
    {
        var before = _laterWrites.Count;
        _laterWrites.AddRange(writes.Where(write => NodePath.Overlap(write.Path, _path)
            && !Array.Exists(_excludedPaths, excluded => write.Path.AsSpan().StartsWith(excluded))));
        // Writes can't be applied to the result of a reader.
        var isOutdated = _laterWrites.Count > before && _query.NewReader is not null;
        if (IsUnclaimed)
            return !isOutdated && _laterWrites.Count <= MaxUnclaimedWrites;
        if (isOutdated)
            Restart();
        return true;
    }

    /// <summary>Reads the node again, after writes were missed.</summary>
    public void Restart()
    {
        _laterWrites.Clear();
        _readTask = _startReading();
    }

    /// <param name="catchUp">Called when the node was read. It must pass all writes so far to <see
    /// cref="OnWrite"/>.</param>
    public async Task<object?> GetResultAsync(Action catchUp)
    {
        while (true)
        {
            var reading = _readTask;
            var value = await reading;
            catchUp();
            if (reading == _readTask)
                return _laterWrites.Count == 0 ? value : Tree.Apply(value, _path, _laterWrites);
        }
    }

    private static object? Read(SqliteStore store, string tree, BackgroundQuery query, string[] excludedPaths)
    {
        NodeStore nodes = new(store);
        var path = NodePath.SplitStored(query.Path);
        return store.Read(() =>
        {
            if (query.NewReader?.Invoke() is not { } reader)
            {
                RowTreeBuilder rows = new();
                if (nodes.ReadRows(tree, path, rows, excludedPaths: excludedPaths) == 0)
                    return nodes.Read(tree, path);
                // Also remove paths that lie in a list, which isn't stored as a map.
                var removals = excludedPaths.Select(static excluded => new NodeWrite(excluded.Split('/'), null));
                return Tree.Apply(rows.Value, [], removals);
            }

            if (nodes.ReadRows(tree, path, new RowValueReader(reader), excludedPaths: excludedPaths) == 0)
                RowValueReader.Add(reader, "", nodes.Read(tree, path));
            return reader.End();
        });
    }
}
