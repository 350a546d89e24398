using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>What this device knows of a server's nodes, so that it can begin without a network, too. What it could not
/// keep, it reads when the network is back.</summary>
internal sealed class KeptNodes
{
    /// <summary>The start has other things to do.</summary>
    private static readonly TimeSpan UntilCheck = TimeSpan.FromSeconds(20);

    private readonly CloudFile _file;
    private readonly NodeStore _nodes;
    private bool _isChecked;

    public KeptNodes(CloudFile file)
    {
        (_file, _nodes) = (file, new NodeStore(file));
        file.Run("""
            CREATE TABLE IF NOT EXISTS kept (tree TEXT NOT NULL, path TEXT NOT NULL, PRIMARY KEY (tree, path))
            WITHOUT ROWID
            """);
        KnownParts.Begin(file);
    }

    public bool IsEmpty => _file.Value("SELECT 1 FROM kept") is null;

    /// <summary>Also known if nothing is there.</summary>
    public bool Has(string tree, string[] path) =>
        Enumerable.Range(0, path.Length + 1).Any(length => IsKept(tree, path.AsSpan(0, length)));

    public object? Read(string tree, string[] path) => _nodes.Read(tree, path);

    /// <summary>Years are read beside the device's thread. Whoever asks tells the reading what is written
    /// meanwhile.</summary>
    public RestReading BeginReading(string tree, RestQuery query) => new(_file, tree, query);

    /// <summary>By which a server finds out what has changed since.</summary>
    public async Task<string> PartsOf(string tree, string[] path)
    {
        var parts = await _file.DoAside(file => NodeParts.Of(file, tree, path));
        // Whoever begins next need not read what is still the same then.
        EachAside(KnownParts.WorthKeeping(parts), (file, part) => KnownParts.Keep(file, part)).LogErrors();
        if (!_isChecked && parts.Exists(static part => part.Rows == 0))
        {
            _isChecked = true;
            CheckAsync().LogErrors();
        }

        return NodeParts.ToText(parts);
    }

    /// <summary>What a server has in the place of some parts. False if it could not be kept.</summary>
    public bool Take(string tree, string[] path, object parts) =>
        Try(() => NodeParts.Take(_file, _nodes, tree, path, parts));

    /// <summary>Everything that is there now. Only what differs is written: it may be years of progress. True if
    /// anything does.</summary>
    public bool Keep(string tree, string[] path, object? value)
    {
        var (isOther, isMuch) = (true, false);
        var isKept = Try(() =>
        {
            _file.Run("INSERT INTO kept VALUES ($1, $2) ON CONFLICT DO NOTHING", tree, NodePath.Join(path));
            if (!_nodes.Has(tree, path))
            {
                // Years take a tenth of the time in one piece.
                isOther = value is not null;
                isMuch = TreeSize.Of(value).Values > NodeStore.Piece;
                if (isMuch)
                    KnownParts.Forget(_file, Write);
                else
                    Write();
                return;
            }

            List<NodeChange> changes = [.. NodeChange.Between(path, _nodes.Read(tree, path), value)];
            isOther = changes.Count > 0;
            foreach (var change in changes)
                _nodes.Write(tree, new(change.Path, change.Value));
        });
        // For the next start.
        if (isKept && isMuch)
            _ = PartsOf(tree, path);
        return isOther;

        void Write() => _nodes.Write(tree, new(path, value));
    }

    /// <summary>Years are taken over from another file without a look at them.</summary>
    public Task TakeOverAsync(string path, IEnumerable<(string Tree, string[] Path)> nodes) => _file.DoAside(file =>
    {
        KeptNodes kept = new(file);
        file.Run("ATTACH DATABASE $1 AS other", path);
        return kept.Try(() => KnownParts.Forget(file, () =>
        {
            foreach (var (tree, at) in nodes.Where(node => !kept.Has(node.Tree, node.Path)))
            {
                file.Run("INSERT INTO kept VALUES ($1, $2)", tree, NodePath.Join(at));
                file.Run(
                    $"INSERT OR REPLACE INTO maps SELECT path, value FROM other.maps WHERE {NodeStore.Within}",
                    NodeStore.RangeOf(tree, at));
            }
        }));
    });

    /// <summary>The cloud has taken these writes.</summary>
    public void Follow(string tree, IEnumerable<NodeWrite> writes) => Try(() =>
    {
        foreach (var write in writes)
            if (Has(tree, write.Path))
                _nodes.Write(tree, write);
    });

    /// <summary>Whoever comes next has other nodes.</summary>
    public void Forget() => Try(() =>
    {
        _file.Run("DELETE FROM kept");
        if (_file.Value("SELECT 1 FROM maps") is not null)
            KnownParts.Forget(_file, () => _file.Run("DELETE FROM maps"));
    });

    private bool IsKept(string tree, ReadOnlySpan<string> path) =>
        _file.Value("SELECT 1 FROM kept WHERE tree = $1 AND path = $2", tree, NodePath.Join(path)) is not null;

    private async Task CheckAsync()
    {
        await Task.Delay(UntilCheck);
        await EachAside(KnownParts.All(_file), KnownParts.Check);
    }

    /// <summary>Others may write between two of them.</summary>
    private async Task EachAside<T>(List<T> parts, Action<CloudFile, T> act)
    {
        try
        {
            if (parts.Count > 0)
                await _file.DoAside(file => parts.TrueForAll(part =>
                {
                    act(file, part);
                    return !_file.IsEnding;
                }));
        }
        catch (Exception error) when (error is SqliteException or OperationCanceledException)
        {
            // The disk is full, or the program ends. The next start reads all of it.
        }
    }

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
