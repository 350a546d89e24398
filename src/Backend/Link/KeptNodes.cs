using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>What this device knows of a server's nodes, so that it can begin without a network, too. What it could not
/// keep, it reads when the network is back.</summary>
internal sealed class KeptNodes
{
    private readonly CloudFile _file;
    private readonly NodeStore _nodes;
    private readonly MapMerge _merge;

    public KeptNodes(CloudFile file)
    {
        _file = file;
        _nodes = new NodeStore(file);
        _merge = new MapMerge(file, _nodes.Table);
        file.Run("""
            CREATE TABLE IF NOT EXISTS known (
                tree TEXT NOT NULL, path TEXT NOT NULL, history TEXT NOT NULL, revision INTEGER NOT NULL,
                after TEXT NOT NULL, PRIMARY KEY (tree, path)
            ) WITHOUT ROWID
            """);
    }

    public bool IsEmpty => _file.Value("SELECT 1 FROM known") is null;

    /// <summary>How often all of it was forgotten.</summary>
    public int Forgotten { get; private set; }

    /// <summary>Also known if nothing is there.</summary>
    public bool Has(string tree, string[] path) => Find(tree, path) is not null;

    /// <summary>Up to where a node is known that is kept, or one above it. Null if there is none.</summary>
    public KnownNode? Find(string tree, string[] path) => Enumerable.Range(0, path.Length + 1)
        .Select(length => _file.Rows(
            "SELECT history, revision, after FROM known WHERE tree = $1 AND path = $2",
            row => new KnownNode(path[..length], row.GetString(0), row.GetInt64(1), row.GetString(2)),
            tree, NodePath.Join(path.AsSpan(0, length))).FirstOrDefault())
        .FirstOrDefault(static node => node is not null);

    public List<(string Tree, string[] Path)> All() => _file.Rows(
        "SELECT tree, path FROM known", static row => (row.GetString(0), NodePath.SplitStored(row.GetString(1))));

    public object? Read(string tree, string[] path) => _nodes.Read(tree, path);

    /// <summary>Years are read beside the device's thread. Whoever asks tells the reading what is written
    /// meanwhile.</summary>
    public RestReading BeginReading(string tree, RestQuery query) => new(_file, tree, query);

    /// <summary>Takes over a page of what is new on the server. True if anything is another one now. Null if it could
    /// not be kept.</summary>
    /// <param name="node">Up to where it is known with this page.</param>
    /// <param name="maps">Those that the server has told of since the device has begun anew: in the end, there are no
    /// others. Null if it goes on.</param>
    public bool? Take(string tree, KnownNode node, CallData page, HashSet<string>? maps)
    {
        var isOther = false;
        var above = MapRow.PathOf([tree, .. node.Path]);
        var isKept = Try(() =>
        {
            foreach (var row in Tree.Children(page["rows"]).Select(static text => (string)text.Value).Chunk(3))
            {
                // Nothing else is touched, whatever the server names.
                if (!row[0].StartsWith(above, StringComparison.Ordinal))
                    continue;
                isOther |= _merge.TakeOver(row[0], row[1], row[2]);
                maps?.Add(MapRow.MapOf(row[0]));
            }

            if (page["isLast"] is not null)
            {
                isOther |= maps is not null && _merge.Retain(tree, node.Path, maps);
                // It may be a single value, or none.
                if (!_nodes.IsMap(tree, node.Path) && !Tree.Same(_nodes.Read(tree, node.Path), page["value"]))
                {
                    _nodes.Write(tree, new(node.Path, page["value"]));
                    isOther = true;
                }
            }

            if (maps is null || page["isLast"] is not null)
                Know(tree, node);
        });
        return isKept ? isOther : null;
    }

    /// <summary>Everything that is there now. Only what differs is written. True if anything does.</summary>
    public bool Keep(string tree, string[] path, object? value)
    {
        var isOther = true;
        Try(() =>
        {
            Know(tree, new(path));
            List<NodeChange> changes = [.. NodeChange.Between(path, _nodes.Read(tree, path), value)];
            isOther = changes.Count > 0;
            foreach (var change in changes)
                _nodes.Write(tree, new(change.Path, change.Value));
        });
        return isOther;
    }

    /// <summary>Years are taken over from another file without a look at them.</summary>
    public Task TakeOverAsync(string path, IEnumerable<(string Tree, string[] Path)> nodes) => _file.DoAside(file =>
    {
        KeptNodes kept = new(file);
        file.Run("ATTACH DATABASE $1 AS other", path);
        return kept.Try(() =>
        {
            foreach (var (tree, at) in nodes.Where(node => !kept.Has(node.Tree, node.Path)))
            {
                kept.Know(tree, new(at));
                file.Run(
                    $"INSERT OR REPLACE INTO maps SELECT path, value FROM other.maps WHERE {MapTable.Within}",
                    MapTable.RangeOf(tree, at));
            }
        });
    });

    /// <summary>The cloud has taken these writes.</summary>
    public void Follow(string tree, IEnumerable<NodeWrite> writes) => Try(() =>
    {
        foreach (var write in writes)
            if (Has(tree, write.Path))
                _nodes.Write(tree, write);
    });

    /// <summary>Whoever comes next has other nodes.</summary>
    public void Forget()
    {
        Forgotten++;
        Try(() =>
        {
            _file.Run("DELETE FROM known");
            _file.Run("DELETE FROM maps");
        });
    }

    private void Know(string tree, KnownNode node) => _file.Run(
        "INSERT OR REPLACE INTO known VALUES ($1, $2, $3, $4, $5)",
        tree, NodePath.Join(node.Path), node.History, node.Revision, node.After);

    private bool Try(Action change)
    {
        try
        {
            return _file.Write(() =>
            {
                change();
                return true;
            });
        }
        catch (SqliteException error)
        {
            Log.Warning("[Cloud] Not kept for a start without a network: " + error.Message);
            return false;
        }
    }
}

/// <summary>A node that a device keeps, and the last page of news that it has.</summary>
/// <param name="History">Of the server's database; empty if the device has to begin anew.</param>
/// <param name="After">The last map of that revision.</param>
internal sealed record KnownNode(string[] Path, string History = "", long Revision = 0, string After = "");
