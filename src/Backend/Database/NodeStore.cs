using System.Data.Common;
using System.Globalization;
using System.Text;

namespace Backend;

/// <summary>A whole node is replaced by a value; by null, it is removed.</summary>
internal readonly record struct NodeWrite(string[] Path, object? Value)
{
    public static List<object?> ToData(IEnumerable<NodeWrite> writes) =>
        [.. writes.Select(static w => CallData.Of(("path", NodePath.Join(w.Path)), ("value", w.Value)))];

    public static List<NodeWrite> FromData(object? data) =>
        [.. Tree.Children(data).Select(static i => new CallData(i.Value)).Select(
            static w => new NodeWrite(NodePath.Split(w.Text("path")), w["value"]))];
}

/// <summary>The nodes of all trees in one table, with a row for each map: see <see cref="MapRow"/>.</summary>
internal sealed class NodeStore
{
    /// <summary>A map with all inner maps, as a range of the primary key.</summary>
    public const string Within = "path >= $1 AND path < $2";

    /// <summary>Rows that are removed at once.</summary>
    public const int Piece = 1000;

    /// <summary>Rows of one statement: each takes its time on the way to a database elsewhere.</summary>
    private const int Group = 50;

    /// <summary>Characters of a value, with its share in the path, on average. A longer one counts as several.</summary>
    private const int OfValue = 64;

    /// <summary>By the number of rows.</summary>
    private static readonly string[] Inserts =
    [
        .. Enumerable.Range(0, Group + 1).Select(static rows => $"""
            INSERT INTO maps VALUES {Repeat(rows, "(${0}, ${1})")}
            ON CONFLICT (path) DO UPDATE SET value = excluded.value
            """),
    ];

    /// <summary>Which of so many maps have any row. Asked like this, no database reads all that it has.</summary>
    private static readonly string[] Presents =
    [
        .. Enumerable.Range(0, Group + 1).Select(static maps => $"""
            WITH asked (low, high) AS (VALUES {Repeat(maps, "(${0}, ${1})")})
            SELECT low FROM asked WHERE (SELECT MIN(path) FROM maps WHERE path >= low) < high
            """),
    ];

    /// <summary>Rows of a map, from the one that has a name to the one that has another.</summary>
    private const string InOneMap = """
        SELECT path, value FROM maps WHERE path <= $3 AND path >=
            COALESCE((SELECT MAX(path) FROM maps WHERE path >= $1 AND path <= $2), $2)
        ORDER BY path
        """;

    /// <summary>By the number of names in a path.</summary>
    private static readonly string?[] RowsOnTheWay = new string?[Tree.MaxDepth + 2];

    private readonly CloudStore _store;
    private readonly Revisions? _revisions;
    private long _room = long.MaxValue;
    private bool _isLimited;

    /// <param name="revisions">Told of all that changes; null where no device asks for it.</param>
    public NodeStore(CloudStore store, Revisions? revisions = null)
    {
        (_store, _revisions) = (store, revisions);
        store.Run("CREATE TABLE IF NOT EXISTS maps (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID");
    }

    /// <summary>Characters that the paths of all rows have taken that were written so far. A short call can make long
    /// ones.</summary>
    public long WrittenPaths { get; private set; }

    public static CloudException TooMuch => new(CloudError.InvalidArgument, "That is too much at once.");

    /// <summary>The range of <see cref="Within"/>.</summary>
    public static object?[] RangeOf(string tree, ReadOnlySpan<string> path) =>
        MapRow.PathOf([tree, .. path]) is var map ? [map, MapRow.End(map)] : [];

    /// <param name="most">A node with more values than that is refused.</param>
    public object? Read(string tree, ReadOnlySpan<string> path, int most = int.MaxValue) =>
        TryRead(tree, path, most, out var value) ? value : throw TooMuch;

    /// <summary>False if there are more values than that.</summary>
    public bool TryRead(string tree, ReadOnlySpan<string> path, int most, out object? value)
    {
        NodeRows rows = new();
        value = null;
        var count = ReadRows(tree, path, rows, Math.Min(most, _room));
        _room -= count ?? 0;
        if (count is null)
            return false;
        value = count > 0 ? rows.Value : FindPlain(tree, path);
        return true;
    }

    /// <summary>As it goes over a connection.</summary>
    public Stream ReadJson(string tree, ReadOnlySpan<string> path, int most)
    {
        NodeJson json = new();
        try
        {
            var count = ReadRows(tree, path, json, most) ?? throw TooMuch;
            if (count > 0)
                return json.Finish();
        }
        catch
        {
            json.Dispose();
            throw;
        }

        return new MemoryStream(Encoding.UTF8.GetBytes(Tree.ToJson(FindPlain(tree, path)).ToJson()));
    }

    /// <summary>Gives all rows of a node to a reader.</summary>
    /// <param name="without">Paths from the node to maps that are left out. None lies in another.</param>
    /// <returns>How many values there were, about. Null if that is more than wanted. 0 if the node is no map.</returns>
    public long? ReadRows(
        string tree, ReadOnlySpan<string> path, IRowReader reader, long most = long.MaxValue,
        params IEnumerable<string> without)
    {
        var (map, count, name) = (MapRow.PathOf([tree, .. path]), 0L, new char[256]);
        var above = Encoding.UTF8.GetByteCount(map);
        var from = map;
        foreach (var left in without.Select(inner => $"{map}{inner}/").Order(StringComparer.Ordinal).Append(null))
        {
            _store.While(
                $"SELECT path, value FROM maps WHERE {Within} ORDER BY path", Add, from, left ?? MapRow.End(map));
            from = left is null ? "" : MapRow.End(left);
        }

        return count <= most ? count : null;

        bool Add(DbDataReader row)
        {
            var at = row.Utf8(0)[above..];
            var values = row.Utf8(1);
            // A comma follows each value but the last.
            count += Math.Max(1 + values.Count((byte)','), (at.Length + values.Length) / OfValue);
            if (count > most)
                return false;
            if (at.Length > name.Length)
                name = new char[2 * at.Length];
            // The names up to the last "/".
            var length = Encoding.UTF8.GetChars(at[..Math.Max(0, at.LastIndexOf((byte)'/'))], name);
            reader.Add(name.AsSpan(0, length), values);
            return true;
        }
    }

    /// <summary>Whoever needs to read and write more values than that, all in all, is refused.</summary>
    public T Limit<T>(int most, Func<T> change)
    {
        (_room, _isLimited) = (most, most < int.MaxValue);
        try
        {
            return change();
        }
        finally
        {
            (_room, _isLimited) = (long.MaxValue, false);
        }
    }

    /// <summary>The whole node is replaced.</summary>
    public void Write(string tree, NodeWrite write)
    {
        TakeRoom(write);
        string[] path = [tree, .. write.Path];
        var (value, rows) = (write.Value, FindRowsOnTheWay(path));
        var plain = FindPlain(path, rows);
        if (plain >= 0 && plain < path.Length - 1)
        {
            // It lies in a list, or takes the place of a text.
            var known = rows[plain]!.Values[path[plain]];
            value = Tree.After(known, [], [new(path[(plain + 1)..], value)]);
            if (ReferenceEquals(value, known))
                return;
            path = path[..(plain + 1)];
        }

        var (map, name) = (MapRow.PathOf(path[..^1]), path[^1]);
        var inner = value as SortedDictionary<string, object>;
        if (plain < 0)
            Remove(MapRow.PathOf(path), MapRow.End(MapRow.PathOf(path)));
        if (plain >= 0 || value is not null && inner is null)
            Put(map, rows[path.Length - 1] is { } row ? [row] : [], [new(name, inner is null ? value : null)]);
        if (inner is not null)
            Insert(MapRow.Of(MapRow.PathOf(path), inner));
    }

    /// <summary>Whether there is anything at or below this path.</summary>
    public bool Has(string tree, ReadOnlySpan<string> path) =>
        IsMap(tree, path) || FindPlain(tree, path) is not null;

    /// <summary>How many rows it has.</summary>
    /// <param name="most">There may be more.</param>
    public int Count(string tree, ReadOnlySpan<string> path, int most) => (int)_store.Number(
        $"SELECT COUNT(*) FROM (SELECT 1 FROM maps WHERE {Within} LIMIT $3) AS found",
        [.. RangeOf(tree, path), (long)most]);

    /// <summary>Whether it takes long to remove this node.</summary>
    public bool IsLarge(string tree, ReadOnlySpan<string> path) => EndOfPiece(tree, path) is not null;

    /// <summary>Removes a piece of the node, if it is still large.</summary>
    /// <param name="isForgotten">Nobody will ask for it any more.</param>
    public void TakePiece(string tree, ReadOnlySpan<string> path, bool isForgotten = false)
    {
        if (EndOfPiece(tree, path) is not { } end)
            return;
        var from = MapRow.PathOf([tree, .. path]);
        Remove(from, end);
        if (isForgotten)
            _revisions?.Forget(from, end);
    }

    /// <summary>Writes as much as finds nothing in its place, and tells what that was.</summary>
    public List<NodeWrite> Add(string tree, NodeWrite write)
    {
        List<NodeWrite> added = [];
        string[] path = [tree, .. write.Path];
        if (FindPlain(path, FindRowsOnTheWay(path)) >= 0)
            return added;
        if (!IsMap(tree, write.Path))
        {
            Write(tree, write);
            return [write];
        }

        if (write.Value is SortedDictionary<string, object> map)
            Add(path, map, added);
        return added;
    }

    /// <summary>The paths of the next rows in a tree, in order.</summary>
    /// <param name="after">A path below the tree's name.</param>
    public List<string> PathsAfter(string tree, string after, int most) =>
        MapRow.PathOf([tree]) is var map ? _store.Rows(
            "SELECT path FROM maps WHERE path > $1 AND path < $2 ORDER BY path LIMIT $3",
            row => row.GetString(0)[map.Length..], map + after, MapRow.End(map), (long)most) : [];

    /// <summary>After rows of a map have come from several files: no two of them keep a value of the same name.</summary>
    public void SetApart()
    {
        var maps = _store.Rows("SELECT path FROM maps WHERE instr(path, $1) > 0", static row => row.GetString(0), "/\u0001")
            .Select(MapRow.MapOf).Distinct();
        foreach (var map in maps.ToList())
        {
            var rows = _store.Rows(
                $"SELECT path, value FROM maps WHERE {Within} ORDER BY path",
                static row => new MapRow(row.GetString(0), MapRow.Parse(row.Utf8(1))), map, MapRow.EndOfValues(map));
            for (var i = 0; i < rows.Count - 1; i++)
                Put(map, [rows[i]], [
                    .. from name in rows[i].Values.Keys.ToList()
                       where NodePath.StoredOrder.Compare(name, rows[i + 1].FirstName) >= 0
                       select new KeyValuePair<string, object?>(name, null),
                ]);
        }
    }

    /// <summary>Writes rows as they are.</summary>
    public void Insert(IEnumerable<MapRow> rows) => Insert(rows.Select(static row => (row.Path, row.ToJson())));

    public void Insert(IEnumerable<(string Path, string Value)> rows)
    {
        foreach (var some in rows.Chunk(Group))
        {
            // A path is stored once more with its revision, and in the index of these.
            WrittenPaths += some.Sum(row => (_revisions is null ? 1 : 3) * row.Path.Length);
            _store.Run(Inserts[some.Length], [.. some.SelectMany(static row => new[] { row.Path, row.Value })]);
            _revisions?.Mark(some.Select(static row => row.Path));
        }
    }

    public bool IsMap(string tree, ReadOnlySpan<string> path) =>
        _store.Value($"SELECT 1 FROM maps WHERE {Within} LIMIT 1", RangeOf(tree, path)) is not null;

    /// <summary>SQL for so many times the same, each with the next two parameters.</summary>
    public static string Repeat(int times, string sql) => string.Join(", ", Enumerable.Range(0, times).Select(
        i => string.Format(CultureInfo.InvariantCulture, sql, 2 * i + 1, 2 * i + 2)));

    /// <summary>The first name of a path whose value is no map. -1 if there is none.</summary>
    /// <param name="rows">Those on the way there.</param>
    private static int FindPlain(string[] path, MapRow?[] rows)
    {
        for (var i = 0; i < path.Length; i++)
            if (rows[i]?.Values.ContainsKey(path[i]) == true)
                return i;
        return -1;
    }

    /// <summary>What a node holds that is no map. Null if it is one, or nothing.</summary>
    private object? FindPlain(string tree, ReadOnlySpan<string> path)
    {
        string[] names = [tree, .. path];
        var rows = FindRowsOnTheWay(names);
        return FindPlain(names, rows) is var i and >= 0
            ? Tree.At(rows[i]!.Values[names[i]], names.AsSpan(i + 1)) : null;
    }

    /// <summary>Of each map on the way to a node, the row that would have the next name.</summary>
    private MapRow?[] FindRowsOnTheWay(string[] path)
    {
        var found = new MapRow?[path.Length];
        // Nothing lies deeper.
        if (path.Length >= RowsOnTheWay.Length)
            return found;
        var maps = Array.ConvertAll(found, static _ => "");
        for (var i = 0; i < path.Length; i++)
            maps[i] = MapRow.PathOf(path.AsSpan(0, i));
        var sql = RowsOnTheWay[path.Length] ??= $"""
            SELECT path, value FROM maps WHERE path IN
                ({Repeat(path.Length, "(SELECT MAX(path) FROM maps WHERE path >= ${0} AND path <= ${1})")})
            """;
        _store.Each(
            sql,
            row =>
            {
                var at = row.GetString(0);
                found[Array.IndexOf(maps, MapRow.MapOf(at))] = new(at, MapRow.Parse(row.Utf8(1)));
            },
            [.. maps.Zip(path, static (map, name) => new[] { map, MapRow.PathOf(map, name) }).SelectMany(static p => p)]);
        return found;
    }

    /// <summary>Of something that is there.</summary>
    private void Add(string[] path, SortedDictionary<string, object> values, List<NodeWrite> added)
    {
        var map = MapRow.PathOf(path);
        foreach (var some in values.Chunk(Group))
        {
            var maps = _store.Rows(
                Presents[some.Length], static row => row.GetString(0),
                [.. some.SelectMany(value => new[] { $"{map}{value.Key}/", $"{map}{value.Key}0" })]).ToHashSet();
            var rows = FindRows(map, [.. some.Select(static value => value.Key)]);
            List<KeyValuePair<string, object>> missing =
            [
                .. some.Where(value => !maps.Contains($"{map}{value.Key}/")
                    && !rows.Exists(row => row.Values.ContainsKey(value.Key))),
            ];
            foreach (var (name, value) in missing)
            {
                NodeWrite write = new([.. path[1..], name], value);
                TakeRoom(write);
                added.Add(write);
            }

            Put(map, rows, missing.Where(static value => value.Value is not SortedDictionary<string, object>)!);
            Insert(missing.SelectMany(value => value.Value is SortedDictionary<string, object> inner
                ? MapRow.Of($"{map}{value.Key}/", inner) : []));
            foreach (var (name, value) in some)
                if (value is SortedDictionary<string, object> inner && maps.Contains($"{map}{name}/"))
                    Add([.. path, name], inner, added);
        }
    }

    /// <summary>Takes over a row of another database, where the same map may have been split elsewhere. True if anything
    /// is another one now.</summary>
    /// <param name="next">Its next row there; empty if it is the last one.</param>
    public bool TakeOver(string path, string values, string next)
    {
        var map = MapRow.MapOf(path);
        var isLast = !next.StartsWith(MapRow.PathOf(map, ""), StringComparison.Ordinal);
        var stored = _store.Rows(
            InOneMap, static row => (Path: row.GetString(0), Value: row.GetString(1)),
            map, path, isLast ? MapRow.EndOfValues(map) : next);
        // Nearly all maps have one row.
        if (isLast && (stored.Count == 0 ? values.Length == 0 : stored.Count == 1 && stored[0] == (path, values)))
            return false;
        var rows = stored.ConvertAll(static row => new MapRow(row.Path, MapRow.Parse(Encoding.UTF8.GetBytes(row.Value))));
        var (first, last) = (MapRow.FirstNameOf(path), MapRow.FirstNameOf(next));
        SortedDictionary<string, object> present = new(Tree.KeyOrder);
        foreach (var (name, value) in rows.SelectMany(static row => row.Values))
            if (NodePath.StoredOrder.Compare(name, first) >= 0
                && (isLast || NodePath.StoredOrder.Compare(name, last) < 0))
                present[name] = value;
        var taken = values.Length == 0 ? new(Tree.KeyOrder) : MapRow.Parse(Encoding.UTF8.GetBytes(values));
        if (Tree.Same(present, taken))
            return false;
        Put(map, rows,
        [
            .. present.Keys.Except(taken.Keys).Select(static name => new KeyValuePair<string, object?>(name, null)),
            .. taken.Select(static value => new KeyValuePair<string, object?>(value.Key, value.Value)),
        ]);
        return true;
    }

    /// <summary>Removes all maps of a node but these. True if there were others.</summary>
    public bool Retain(string tree, ReadOnlySpan<string> path, IReadOnlySet<string> maps)
    {
        var others = _store.Rows(
            $"SELECT path FROM maps WHERE {Within}", static row => row.GetString(0), RangeOf(tree, path));
        others.RemoveAll(row => maps.Contains(MapRow.MapOf(row)));
        others.ForEach(row => _store.Run("DELETE FROM maps WHERE path = $1", row));
        return others.Count > 0;
    }

    /// <summary>Those rows of a map that may have these names, in order.</summary>
    private List<MapRow> FindRows(string map, List<string> names) => _store.Rows(
        InOneMap, static row => new MapRow(row.GetString(0), MapRow.Parse(row.Utf8(1))), map,
        MapRow.PathOf(map, names.Min(NodePath.StoredOrder)!),
        MapRow.PathOf(map, names.Max(NodePath.StoredOrder)!));

    /// <summary>Changes the values of a map that are no maps themselves.</summary>
    /// <param name="rows">All that may have their names, in order.</param>
    /// <param name="values">Null removes one.</param>
    private void Put(string map, List<MapRow> rows, IEnumerable<KeyValuePair<string, object?>> values)
    {
        HashSet<MapRow> changed = new(ReferenceEqualityComparer.Instance);
        foreach (var (name, value) in values)
        {
            var row = rows.FindLast(row => NodePath.StoredOrder.Compare(row.FirstName, name) <= 0);
            if (row is null)
                rows.Insert(0, row = new(map, new(Tree.KeyOrder)));
            changed.Add(row);
            if (value is null)
                row.Values.Remove(name);
            else
                row.Values[name] = value;
        }

        foreach (var row in changed.Where(static row => row.Values.Count == 0))
        {
            _store.Run("DELETE FROM maps WHERE path = $1", row.Path);
            // From now on, its names belong to the row before.
            if (row.Path != map)
                _revisions?.Forget(row.Path, row.Path + ' ');
            _revisions?.Mark([FindRow(map, row.FirstName) ?? map]);
        }

        Insert(changed.SelectMany(static row => row.Split()));
    }

    /// <summary>The path of the row that would have this name.</summary>
    private string? FindRow(string map, string name) => _store.Text(
        "SELECT MAX(path) FROM maps WHERE path >= $1 AND path <= $2", map, MapRow.PathOf(map, name));

    /// <summary>All rows from one path up to another.</summary>
    private void Remove(string from, string to)
    {
        if (_revisions is null)
            _store.Run($"DELETE FROM maps WHERE {Within}", from, to);
        else
            _revisions.MarkRemoved(_store.Rows(
                $"DELETE FROM maps WHERE {Within} RETURNING path", static row => row.GetString(0), from, to));
    }

    private string? EndOfPiece(string tree, ReadOnlySpan<string> path) => _store.Text(
        $"SELECT path FROM maps WHERE {Within} ORDER BY path LIMIT 1 OFFSET $3",
        [.. RangeOf(tree, path), (long)Piece]);

    private void TakeRoom(NodeWrite write)
    {
        if (_isLimited && (_room -= TreeSize.Of(write.Value, NodePath.Join(write.Path).Length).Room) < 0)
            throw TooMuch;
    }
}
