using System.Data.Common;
using System.Text;

namespace Backend;

/// <summary>Reads and writes the nodes of all trees.</summary>
internal sealed class NodeStore
{
    /// <summary>How many rows are removed at once.</summary>
    public const int DeleteBatchSize = 1000;

    /// <summary>The usual length of a value in characters. A longer one counts as several values.</summary>
    private const int CharactersPerValue = 64;

    /// <summary>How many names of a path count as one value, since the row of each is searched for.</summary>
    private const int NamesPerValue = 2;

    /// <summary>How many bytes of a row above a node count as one value, since a change parses that row, and may write
    /// all of it again. Usual rows are shorter.</summary>
    private const int BytesPerValue = 1024;

    /// <summary>Beyond this length, the bytes of such a row count four times: a database on a server sends all of them
    /// for each write.</summary>
    private const int LongRowBytes = 16 << 10;

    /// <summary>How many bytes of a list count as one value when one of its items is written, since the whole list is
    /// copied.</summary>
    private const int ListBytesPerValue = 32;

    /// <summary>How many values each write counts as in addition to its own, since it takes several queries. So does
    /// each row to which values are added. Devices send at most 160 writes in a call.</summary>
    private const int ValuesPerWrite = 5;

    /// <summary>How many values a search for a node counts as, even if there is none.</summary>
    private const int ValuesPerSearch = 2;

    private readonly CloudStore _store;
    private readonly Revisions? _revisions;

    /// <summary>How many values the running change may still read and write.</summary>
    private long _valuesLeft = long.MaxValue;
    private bool _isLimited;

    /// <summary>The node that the present change has located last; null after a write. A change asks for the same node
    /// several times, and each query to a database on a server takes time.</summary>
    private NodeLocation? _lastLocation;

    /// <param name="revisions">Records all changes, so that devices can fetch them; null if no device does.</param>
    public NodeStore(CloudStore store, Revisions? revisions = null)
    {
        _store = store;
        _revisions = revisions;
        Table = new MapTable(store, revisions);
    }

    public MapTable Table { get; }

    /// <summary>The length of the paths of all rows that were written so far, in characters. A short call can create
    /// long paths.</summary>
    public long WrittenPathLength => Table.WrittenPathLength;

    public static CloudException TooManyValuesError =>
        new(CloudError.InvalidArgument, "The call reads or writes too many values at once.");

    /// <param name="max">Throws if the node has more values than this.</param>
    public object? Read(string tree, ReadOnlySpan<string> path, int max = int.MaxValue) =>
        TryRead(tree, path, max, out var value) ? value : throw TooManyValuesError;

    /// <summary>Reads a node. Returns false if it has more values than allowed.</summary>
    public bool TryRead(string tree, ReadOnlySpan<string> path, int max, out object? value)
    {
        RowTreeBuilder rows = new();
        value = null;
        var count = ReadRows(tree, path, rows, Math.Min(max, _valuesLeft));
        _valuesLeft -= (count ?? 0) + ValuesPerSearch;
        if (count is null)
            return false;
        value = count > 0 ? rows.Value : FindLeaf(tree, path);
        return true;
    }

    /// <summary>Returns the next rows of a node. The device builds the value from them with
    /// <see cref="RowTreeBuilder"/>.</summary>
    /// <param name="after">The path of the last row that the device has; empty at the beginning.</param>
    public SortedDictionary<string, object> ReadPage(string tree, ReadOnlySpan<string> path, string after)
    {
        var map = MapRow.PathOf([tree, .. path]);
        var (rows, isLast) = Table.ReadPage(
            after.StartsWith(map, StringComparison.Ordinal) ? MapRow.PathAfter(after) : map, MapRow.EndOfMap(map));
        var pathsAndValues = rows.SelectMany(row => new object?[] { MapRow.RelativeMapPath(row.Path, map), row.Value });
        return CallData.CreateMap(
            ("rows", pathsAndValues.ToList()),
            ("after", isLast ? null : rows[^1].Path), ("isLast", isLast ? true : null));
    }

    /// <summary>Passes all rows of a node to a reader.</summary>
    /// <param name="excludedPaths">Relative paths of maps to leave out. None may lie in another.</param>
    /// <returns>About how many values there were; null if that is more than allowed, 0 if the node isn't a
    /// map.</returns>
    public long? ReadRows(
        string tree, ReadOnlySpan<string> path, IRowReader reader, long max = long.MaxValue,
        params IEnumerable<string> excludedPaths)
    {
        var map = MapRow.PathOf([tree, .. path]);
        var count = 0L;
        var pathBuffer = new char[256];
        var prefixLength = Encoding.UTF8.GetByteCount(map);
        var from = map;
        var excludedMaps = excludedPaths.Select(inner => $"{map}{inner}/").Order(StringComparer.Ordinal);
        // After the last excluded map, null stands for the end of the node.
        foreach (var excluded in excludedMaps.Append(null))
        {
            _store.ReadWhile(
                $"SELECT path, value FROM maps WHERE {MapTable.RangeCondition} ORDER BY path LIMIT $3 + 0", Add,
                from, excluded ?? MapRow.EndOfMap(map), Math.Min(max, int.MaxValue) + 1);
            from = excluded is null ? "" : MapRow.EndOfMap(excluded);
        }

        return count <= max ? count : null;

        bool Add(DbDataReader row)
        {
            var relativePath = row.GetUtf8(0)[prefixLength..];
            var values = row.GetUtf8(1);
            // A comma follows each value but the last.
            count += Math.Max(1 + values.Count((byte)','), (relativePath.Length + values.Length) / CharactersPerValue);
            if (count > max)
                return false;
            if (relativePath.Length > pathBuffer.Length)
                pathBuffer = new char[2 * relativePath.Length];
            var mapPath = relativePath[..Math.Max(0, relativePath.LastIndexOf((byte)'/'))];
            var length = Encoding.UTF8.GetChars(mapPath, pathBuffer);
            reader.Add(pathBuffer.AsSpan(0, length), values);
            return true;
        }
    }

    /// <summary>Sets the limit for a change and runs it. Reads and writes throw once it has used more values in
    /// all.</summary>
    public T RunLimited<T>(int max, Func<T> change)
    {
        _valuesLeft = max;
        _isLimited = max < int.MaxValue;
        _lastLocation = null;
        try
        {
            return change();
        }
        finally
        {
            _valuesLeft = long.MaxValue;
            _isLimited = false;
        }
    }

    /// <summary>Throws if these writes together would exceed the limit, even after <see cref="RemoveBatch"/> has
    /// removed most of the old rows.</summary>
    public void CheckLimit(IEnumerable<NodeWrite> writes)
    {
        if (!_isLimited)
            return;
        // The nodes are located again before they are written.
        var cost = writes.Sum(static write => ValuesPerWrite + CostOf(write) + write.Path.Length);
        if (DeleteBatchSize + cost > _valuesLeft)
            throw TooManyValuesError;
    }

    /// <summary>Replaces a whole node.</summary>
    public void Write(string tree, NodeWrite write)
    {
        string[] path = [tree, .. write.Path];
        var value = write.Value;
        var location = Locate(path);
        var leafIndex = location.LeafIndex;
        // Removing rows takes as long as writing them.
        if (_isLimited)
            UseValues(ValuesPerWrite + CostOf(write) + CountRows(location, (int)_valuesLeft + 1));
        _lastLocation = null;
        if (leafIndex >= 0 && leafIndex < path.Length - 1)
        {
            // The node lies in a list, or below a value that it replaces.
            if (_isLimited)
                UseValues(location.Row!.StoredLength / ListBytesPerValue);
            var leaf = location.Row!.Values[path[leafIndex]];
            value = Tree.Apply(leaf, [], [new(path[(leafIndex + 1)..], value)]);
            if (ReferenceEquals(value, leaf))
                return;
            path = path[..(leafIndex + 1)];
        }

        var map = MapRow.PathOf(path[..^1]);
        var name = path[^1];
        var inner = value as SortedDictionary<string, object>;
        if (leafIndex < 0 && location.RowCount != 0)
            Table.Remove(MapRow.PathOf(path), MapRow.EndOfMap(MapRow.PathOf(path)), location.OwnRows);
        if (leafIndex >= 0 || (value is not null && inner is null))
        {
            Table.Put(
                map, location.RowIndex == path.Length - 1 ? [location.Row!] : [],
                [new(name, inner is null ? value : null)]);
        }

        if (inner is not null)
            Table.Insert(MapRow.CreateRows(MapRow.PathOf(path), inner));
    }

    public bool IsMap(string tree, ReadOnlySpan<string> path)
    {
        if (_isLimited)
            UseValues(ValuesPerSearch);
        var map = MapRow.PathOf([tree, .. path]);
        return Table.Has(map, MapRow.EndOfMap(map));
    }

    /// <summary>Whether there is anything at or below this path.</summary>
    public bool Has(string tree, ReadOnlySpan<string> path) =>
        IsMap(tree, path) || FindLeaf(tree, path) is not null;

    /// <summary>Counts the rows of a node.</summary>
    /// <param name="max">Where to stop counting.</param>
    public int Count(string tree, ReadOnlySpan<string> path, int max) => (int)_store.QueryNumber(
        $"SELECT COUNT(*) FROM (SELECT 1 FROM maps WHERE {MapTable.RangeCondition} LIMIT $3 + 0) AS found",
        [.. MapTable.RangeOf(tree, path), (long)max]);

    /// <summary>Removes the next rows of nodes that are too large together to be removed at once. Returns false, and
    /// does nothing, if the rest is small enough.</summary>
    /// <param name="onLarge">Called before the first row is removed, and may throw.</param>
    /// <param name="deletesRevisions">Whether the revisions are deleted too, because no device will ask for these
    /// changes.</param>
    public bool RemoveBatch(
        string tree, IReadOnlyCollection<string[]> paths, Action? onLarge = null, bool deletesRevisions = false)
    {
        var batch = FindBatch(tree, paths);
        if (batch.Count == 0)
            return false;
        onLarge?.Invoke();
        _lastLocation = null;
        foreach (var (from, to) in batch)
        {
            Table.Remove(from, to);
            if (deletesRevisions)
                _revisions?.Delete(from, to);
        }

        return true;
    }

    /// <summary>Writes the parts of a value that don't exist yet, and returns them.</summary>
    public List<NodeWrite> AddMissing(string tree, NodeWrite write)
    {
        List<NodeWrite> added = [];
        string[] path = [tree, .. write.Path];
        if (Locate(path).LeafIndex >= 0)
            return added;
        if (!IsMap(tree, write.Path))
        {
            Write(tree, write);
            return [write];
        }

        _lastLocation = null;
        // Looking for a value takes as long as writing it.
        if (_isLimited)
            UseValues(CostOf(write));
        if (write.Value is SortedDictionary<string, object> map)
            AddMissing(path, map, added);
        return added;
    }

    /// <summary>Returns the paths of the next rows in a tree, in order.</summary>
    /// <param name="after">The path to begin after, without the tree's name.</param>
    public List<string> PathsAfter(string tree, string after, int max)
    {
        var map = MapRow.PathOf([tree]);
        return _store.Query(
            "SELECT path FROM maps WHERE path > $1 AND path < $2 ORDER BY path LIMIT $3 + 0",
            row => row.GetString(0)[map.Length..], map + after, MapRow.EndOfMap(map), (long)max);
    }

    /// <summary>Finds where a node is stored. In a change, that counts for its limit.</summary>
    /// <param name="path">The names, beginning with the tree's.</param>
    private NodeLocation Locate(string[] path)
    {
        if (_isLimited && _lastLocation?.Path.AsSpan().SequenceEqual(path) == true)
            return _lastLocation;
        var (rowIndex, row, ownRows) = Table.FindAncestor(path);
        if (_isLimited)
            UseValues((path.Length / NamesPerValue) + CostOfRow(row?.StoredLength ?? 0));
        return _lastLocation = new(path, rowIndex, row, ownRows.Count < MapTable.MaxRowsFound ? ownRows : null);
    }

    /// <summary>Returns the number of rows at and below a node.</summary>
    /// <param name="max">Where to stop counting.</param>
    private int CountRows(NodeLocation node, int max)
    {
        if (node.LeafIndex >= 0)
            return 0;
        if (node.RowCount is { } known && known < DeleteBatchSize)
            return known;
        node.RowCount = Count(node.Path[0], node.Path.AsSpan(1), max);
        return node.RowCount.Value;
    }

    /// <summary>Returns the value of a node that isn't a map; null if it is one or doesn't exist.</summary>
    private object? FindLeaf(string tree, ReadOnlySpan<string> path)
    {
        string[] names = [tree, .. path];
        var location = Locate(names);
        return location.LeafIndex < 0 ? null : Tree.At(location.Row!.Values, names.AsSpan(location.LeafIndex));
    }

    /// <summary>Adds the missing entries of a map that exists.</summary>
    private void AddMissing(string[] path, SortedDictionary<string, object> values, List<NodeWrite> added)
    {
        // Each map takes queries of its own, whatever it contains.
        if (_isLimited)
            UseValues(ValuesPerSearch);
        var map = MapRow.PathOf(path);
        foreach (var group in values.Chunk(MapTable.RowsPerStatement))
        {
            var maps = Table.CountRows(group.Select(value => $"{map}{value.Key}/"));
            var rows = Table.Find(map, [.. group.Select(static value => value.Key)]);
            if (_isLimited)
                UseValues(rows.Sum(static row => ValuesPerWrite + CostOfRow(row.StoredLength)));
            List<KeyValuePair<string, object>> missing =
            [
                .. group.Where(value => !maps.ContainsKey($"{map}{value.Key}/")
                    && !rows.Exists(row => row.Values.ContainsKey(value.Key))),
            ];
            added.AddRange(missing.Select(value => new NodeWrite([.. path[1..], value.Key], value.Value)));
            Table.Put(map, rows, missing.Where(static value => value.Value is not SortedDictionary<string, object>)!);
            Table.Insert(missing.SelectMany(value => value.Value is SortedDictionary<string, object> inner
                ? MapRow.CreateRows($"{map}{value.Key}/", inner) : []));
            foreach (var (name, value) in group)
            {
                if (value is SortedDictionary<string, object> inner && maps.ContainsKey($"{map}{name}/"))
                    AddMissing([.. path, name], inner, added);
            }
        }
    }

    /// <summary>Returns the ranges of rows to remove next; none if all nodes can be removed at once.</summary>
    private List<(string From, string To)> FindBatch(string tree, IReadOnlyCollection<string[]> paths)
    {
        List<(string From, string To)> batch = [];
        var count = 0;
        foreach (var (path, rows) in CountRows(tree, paths))
        {
            var map = MapRow.PathOf([tree, .. path]);
            if (count + rows > DeleteBatchSize)
            {
                var end = _store.QueryText(
                    $"SELECT path FROM maps WHERE {MapTable.RangeCondition} ORDER BY path LIMIT 1 OFFSET $3 + 0",
                    map, MapRow.EndOfMap(map), (long)DeleteBatchSize - count);
                return [.. batch, (map, end ?? MapRow.EndOfMap(map))];
            }

            count += rows;
            batch.Add((map, MapRow.EndOfMap(map)));
        }

        return [];
    }

    /// <summary>Returns those nodes that are maps, with the number of rows at and below each. Takes few queries if they
    /// are small.</summary>
    private IEnumerable<(string[] Path, int Rows)> CountRows(string tree, IReadOnlyCollection<string[]> paths)
    {
        foreach (var group in paths.Chunk(MapTable.RowsPerStatement))
        {
            // The write of a single node uses the same location.
            var maps = paths.Count == 1 ? null : Table.CountRows(group.Select(path => MapRow.PathOf([tree, .. path])));
            if (_isLimited && maps is not null)
                UseValues(group.Length);
            foreach (var path in group)
            {
                var rows = maps is null ? MapTable.MaxRowsFound
                    : maps.GetValueOrDefault(MapRow.PathOf([tree, .. path]));
                if (rows == MapTable.MaxRowsFound)
                    rows = CountRows(Locate([tree, .. path]), DeleteBatchSize + 1);
                if (rows > 0)
                    yield return (path, rows);
            }
        }
    }

    private void UseValues(long count)
    {
        _valuesLeft -= count;
        if (_valuesLeft < 0)
            throw TooManyValuesError;
    }

    private static long CostOf(NodeWrite write) =>
        TreeSize.Of(write.Value, NodePath.Join(write.Path).Length).Cost;

    /// <summary>Returns how many values the row above a node counts as.</summary>
    private static int CostOfRow(int bytes) => (bytes + 3 * Math.Max(0, bytes - LongRowBytes)) / BytesPerValue;

    /// <summary>Where a node is stored.</summary>
    /// <param name="Path">The names, beginning with the tree's.</param>
    /// <param name="RowIndex">The index of the name that the row would contain; -1 if there is no row.</param>
    /// <param name="Row">The row that contains the node, or would contain a map above it. See <see
    /// cref="MapTable.FindAncestor"/>.</param>
    /// <param name="OwnRows">The paths of the rows at and below the node; null if there are too many.</param>
    private sealed record NodeLocation(string[] Path, int RowIndex, MapRow? Row, List<string>? OwnRows)
    {
        /// <summary>The index of the first name whose value isn't a map; -1 if there is none.</summary>
        public int LeafIndex { get; } = Row?.Values.ContainsKey(Path[RowIndex]) == true ? RowIndex : -1;

        /// <summary>The number of rows at and below the node; null until they are counted.</summary>
        public int? RowCount { get; set; } = OwnRows?.Count;
    }
}
