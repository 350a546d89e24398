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
    private const int MaxWritesAhead = 1000;

    private readonly Func<Task<object?>> _read;
    private readonly BackgroundQuery _query;
    private readonly string[] _path;
    private readonly string[][] _leftOut;
    private readonly List<NodeWrite> _since = [];
    private Task<object?> _reading;

    public BackgroundRead(SqliteStore cloud, string instance, BackgroundQuery query)
    {
        (_query, _path) = (query, NodePath.Split(query.Path));
        var without = query.ExcludedPaths.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        _leftOut = Array.ConvertAll(without, left => (string[])[.. _path, .. NodePath.Split(left)]);
        _read = () => cloud.RunAsync(file => Read(file, instance, query, without));
        _reading = _read();
    }

    /// <summary>Whether the result hasn't been asked for yet.</summary>
    public bool IsAhead { get; set; }

    public bool IsOf(BackgroundQuery other) => other == _query;

    /// <summary>Remembers writes that concern the node. Returns false if the result is outdated and no caller has asked
    /// for it yet: then the read isn't repeated.</summary>
    public bool OnWrite(IReadOnlyList<NodeWrite> writes)
    {
        var before = _since.Count;
        _since.AddRange(writes.Where(write => NodePath.Overlap(write.Path, _path)
            && !Array.Exists(_leftOut, left => write.Path.AsSpan().StartsWith(left))));
        // Writes can't be applied to the result of a reader.
        var isOld = _since.Count > before && _query.NewReader is not null;
        if (IsAhead)
            return !isOld && _since.Count <= MaxWritesAhead;
        if (isOld)
            Restart();
        return true;
    }

    /// <summary>Reads the node again, after writes were missed.</summary>
    public void Restart()
    {
        _since.Clear();
        _reading = _read();
    }

    /// <param name="catchUp">Reports all writes so far to this object.</param>
    public async Task<object?> EndAsync(Action catchUp)
    {
        while (true)
        {
            var reading = _reading;
            var value = await reading;
            catchUp();
            if (reading == _reading)
                return _since.Count == 0 ? value : Tree.Apply(value, _path, _since);
        }
    }

    private static object? Read(SqliteStore file, string tree, BackgroundQuery query, string[] without)
    {
        NodeStore nodes = new(file);
        var path = NodePath.SplitStored(query.Path);
        return file.Read(() =>
        {
            if (query.NewReader?.Invoke() is not { } reader)
            {
                NodeRows rows = new();
                if (nodes.ReadRows(tree, path, rows, without: without) == 0)
                    return nodes.Read(tree, path);
                // Also remove paths that lie in a list, which isn't stored as a map.
                var removals = without.Select(static left => new NodeWrite(left.Split('/'), null));
                return Tree.Apply(rows.Value, [], removals);
            }

            if (nodes.ReadRows(tree, path, new RowValues(reader), without: without) == 0)
                RowValues.Add(reader, "", nodes.Read(tree, path));
            return reader.End();
        });
    }
}
