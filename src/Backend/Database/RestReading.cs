namespace Backend;

/// <summary>What is read of a map.</summary>
/// <param name="Without">Paths from the map, each in a line of its own: nodes that hold more than all others.</param>
/// <param name="NewReader">Takes it in; none makes a value of it, as the database knows them.</param>
internal sealed record RestQuery(string Path, string Without, Func<INodeReader>? NewReader);

/// <summary>Reads a map on a connection and a thread of its own. It may begin before anybody needs it: what is written
/// meanwhile is heard.</summary>
internal sealed class RestReading
{
    /// <summary>Nobody keeps more for somebody who may never ask.</summary>
    private const int MostHeardAhead = 1000;

    private readonly Func<Task<object?>> _read;
    private readonly RestQuery _query;
    private readonly string[] _path;
    private readonly string[][] _leftOut;
    private readonly List<NodeWrite> _since = [];
    private Task<object?> _reading;

    public RestReading(CloudFile cloud, string instance, RestQuery query)
    {
        (_query, _path) = (query, NodePath.Split(query.Path));
        var without = query.Without.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        _leftOut = Array.ConvertAll(without, left => (string[])[.. _path, .. NodePath.Split(left)]);
        _read = () => cloud.DoAside(file => Read(file, instance, query, without));
        _reading = _read();
    }

    /// <summary>Nobody has asked for it yet.</summary>
    public bool IsAhead { get; set; }

    public bool IsOf(RestQuery other) => other == _query;

    /// <summary>What was read may have this already, and is the same with it. False if it is of no use any more:
    /// nothing is read a second time before somebody asks for it.</summary>
    public bool Hear(IReadOnlyList<NodeWrite> writes)
    {
        var before = _since.Count;
        _since.AddRange(writes.Where(write => NodePath.Touch(write.Path, _path)
            && !Array.Exists(_leftOut, left => write.Path.AsSpan().StartsWith(left))));
        // Only a value can be written to.
        var isOld = _since.Count > before && _query.NewReader is not null;
        if (IsAhead)
            return !isOld && _since.Count <= MostHeardAhead;
        if (isOld)
            BeginAnew();
        return true;
    }

    /// <summary>Too much was written to hear it one by one.</summary>
    public void BeginAnew()
    {
        _since.Clear();
        _reading = _read();
    }

    /// <param name="catchUp">Lets this hear all that was written so far.</param>
    public async Task<object?> EndAsync(Action catchUp)
    {
        while (true)
        {
            var reading = _reading;
            var value = await reading;
            catchUp();
            if (reading == _reading)
                return _since.Count == 0 ? value : Tree.After(value, _path, _since);
        }
    }

    private static object? Read(CloudFile file, string tree, RestQuery query, string[] without)
    {
        NodeStore nodes = new(file);
        var path = NodePath.SplitStored(query.Path);
        return file.Read(() =>
        {
            if (query.NewReader?.Invoke() is not { } reader)
            {
                NodeRows rows = new();
                return nodes.ReadRows(tree, path, rows, without: without) == 0 ? nodes.Read(tree, path)
                    // A list is no map of its own.
                    : Tree.After(rows.Value, [], without.Select(static left => new NodeWrite(left.Split('/'), null)));
            }

            if (nodes.ReadRows(tree, path, new RowValues(reader), without: without) == 0)
                RowValues.Add(reader, "", nodes.Read(tree, path));
            return reader.End();
        });
    }
}
