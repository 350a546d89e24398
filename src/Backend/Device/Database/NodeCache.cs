using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>A cache of the user's nodes on a server, with which the application can start without a network.</summary>
internal sealed class NodeCache
{
    private readonly SqliteStore _file;
    private readonly NodeStore _nodes;
    private readonly MapMerger _merger;

    public NodeCache(SqliteStore file)
    {
        _file = file;
        _nodes = new NodeStore(file);
        _merger = new MapMerger(file, _nodes.Table);
        file.Execute("""
            CREATE TABLE IF NOT EXISTS known (
                tree TEXT NOT NULL, path TEXT NOT NULL, history TEXT NOT NULL, revision INTEGER NOT NULL,
                after TEXT NOT NULL, PRIMARY KEY (tree, path)
            ) WITHOUT ROWID
            """);
    }

    public bool IsEmpty => _file.QueryValue("SELECT 1 FROM known") is null;

    /// <summary>How often all nodes were deleted. If the number changes, a running update knows that the user has
    /// signed out.</summary>
    public int ClearCount { get; private set; }

    /// <summary>Whether a node is cached, or known not to exist.</summary>
    public bool Has(string tree, string[] path) => Find(tree, path) is not null;

    /// <summary>Returns the entry of the cached node that contains a path; null if there is none.</summary>
    public CachedNode? Find(string tree, string[] path) => Enumerable.Range(0, path.Length + 1)
        .Select(length => _file.Query(
            "SELECT history, revision, after FROM known WHERE tree = $1 AND path = $2",
            row => new CachedNode(path[..length], row.GetString(0), row.GetInt64(1), row.GetString(2)),
            tree, NodePath.Join(path.AsSpan(0, length))).FirstOrDefault())
        .FirstOrDefault(static node => node is not null);

    public List<(string Tree, string[] Path)> FindAll() => _file.Query(
        "SELECT tree, path FROM known", static row => (row.GetString(0), NodePath.SplitStored(row.GetString(1))));

    public object? Read(string tree, string[] path) => _nodes.Read(tree, path);

    /// <summary>Reads a node in the background. The caller must report writes to it meanwhile.</summary>
    public BackgroundRead BeginReading(string tree, BackgroundQuery query) => new(_file, tree, query);

    /// <summary>Applies a page of changes from the server. Returns whether anything has changed; null if it couldn't be
    /// saved.</summary>
    /// <param name="node">The node, with the revision at which the page ends.</param>
    /// <param name="maps">Collects the maps on the server if the whole node is fetched, so that all others are removed
    /// after the last page. Null if only changes are fetched.</param>
    public bool? StorePage(string tree, CachedNode node, CallData page, HashSet<string>? maps)
    {
        var hasChanged = false;
        var pathPrefix = MapRow.PathOf([tree, .. node.Path]);
        var isSaved = TryWrite(() =>
        {
            // On a new computer there is nothing to compare the rows with, so most of them are written as they are.
            var isFirstCopy = maps is not null
                && !FindAll().Exists(copy => copy.Tree == tree && NodePath.Overlap(copy.Path, node.Path));
            // Rows may be left of an earlier copy that wasn't completed.
            if (isFirstCopy && page["isNew"] is not null)
                _nodes.Table.Remove(pathPrefix, MapRow.EndOfMap(pathPrefix));
            List<(string Path, string Values)> newRows = [];
            List<ChangedRow> otherRows = [];
            foreach (var row in ChangedRow.Parse(page.GetText("rows")))
            {
                var rowPath = pathPrefix + row.Path;
                var isNewMap = maps?.Add(MapRow.MapPathOf(rowPath)) == true;
                if (!isFirstCopy || !isNewMap)
                    otherRows.Add(row);
                else if (row.Values.Length > 0)
                    newRows.Add((rowPath, row.Values));
            }

            _nodes.Table.Insert(newRows);
            hasChanged |= newRows.Count > 0;
            foreach (var row in otherRows)
                hasChanged |= _merger.Replace(pathPrefix + row.Path, row.Values, row.NextName);

            if (page["isLast"] is not null)
            {
                hasChanged |= maps is not null && _merger.RemoveAllExcept(tree, node.Path, maps);
                // The node may be a single value, or not exist.
                if (!_nodes.IsMap(tree, node.Path) && !Tree.AreEqual(_nodes.Read(tree, node.Path), page["value"]))
                {
                    _nodes.Write(tree, new(node.Path, page["value"]));
                    hasChanged = true;
                }
            }

            if (maps is null || page["isLast"] is not null)
                SaveRevision(tree, node);
        });
        return isSaved ? hasChanged : null;
    }

    /// <summary>Stores a node's whole value, and writes only what differs. Returns whether anything does.</summary>
    public bool Store(string tree, string[] path, object? value)
    {
        var hasChanged = true;
        TryWrite(() =>
        {
            SaveRevision(tree, new(path));
            List<NodeChange> changes = [.. NodeChange.FindDifferences(path, _nodes.Read(tree, path), value)];
            hasChanged = changes.Count > 0;
            foreach (var change in changes)
                _nodes.Write(tree, new(change.Path, change.Value));
        });
        return hasChanged;
    }

    /// <summary>Copies the rows of nodes from another file, without parsing them.</summary>
    public Task CopyFromAsync(string path, IEnumerable<(string Tree, string[] Path)> nodes) => _file.RunAsync(file =>
    {
        NodeCache cache = new(file);
        file.Execute("ATTACH DATABASE $1 AS other", path);
        return cache.TryWrite(() =>
        {
            foreach (var (tree, nodePath) in nodes.Where(node => !cache.Has(node.Tree, node.Path)))
            {
                cache.SaveRevision(tree, new(nodePath));
                file.Execute(
                    $"INSERT OR REPLACE INTO maps SELECT path, value FROM other.maps WHERE {MapTable.RangeCondition}",
                    MapTable.RangeOf(tree, nodePath));
            }
        });
    });

    /// <summary>Applies writes that the cloud has confirmed.</summary>
    public void OnWritten(string tree, IEnumerable<NodeWrite> writes) => TryWrite(() =>
    {
        foreach (var write in writes)
        {
            if (Has(tree, write.Path))
                _nodes.Write(tree, write);
        }
    });

    /// <summary>Deletes all nodes, when the user signs out.</summary>
    public void Clear()
    {
        ClearCount++;
        TryWrite(() =>
        {
            _file.Execute("DELETE FROM known");
            _file.Execute("DELETE FROM maps");
        });
    }

    private void SaveRevision(string tree, CachedNode node) => _file.Execute(
        "INSERT OR REPLACE INTO known VALUES ($1, $2, $3, $4, $5)",
        tree, NodePath.Join(node.Path), node.History, node.Revision, node.After);

    private bool TryWrite(Action change)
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
            Log.Warning("[Cloud] The copy of the user's nodes couldn't be updated: " + error.Message);
            return false;
        }
    }
}

/// <summary>A cached node, with the position up to which its changes were fetched from the server.</summary>
/// <param name="History">The history of the server's database; empty if the node has to be fetched again.</param>
/// <param name="After">The path of the last row of that revision that was fetched.</param>
internal sealed record CachedNode(string[] Path, string History = "", long Revision = 0, string After = "");
