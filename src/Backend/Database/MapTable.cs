using System.Globalization;

namespace Backend;

/// <summary>The table that all nodes are stored in, with a row for each map: see <see cref="MapRow"/>. Nobody else
/// writes to it.</summary>
internal sealed class MapTable
{
    /// <summary>A map with all inner maps, as a range of the primary key.</summary>
    public const string Within = "path >= $1 AND path < $2";

    /// <summary>Bytes and rows of a page.</summary>
    public const int PageLength = 64 << 10;
    public const int MaxRows = 500;

    /// <summary>Rows of one statement: each takes its time on the way to a database elsewhere.</summary>
    public const int Group = 50;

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

    /// <summary>By the number of names in a path.</summary>
    private static readonly string?[] RowsOnTheWay = new string?[Tree.MaxDepth + 2];

    private readonly CloudStore _store;
    private readonly Revisions? _revisions;

    /// <param name="revisions">Told of all that changes; null where no device asks for it.</param>
    public MapTable(CloudStore store, Revisions? revisions)
    {
        _store = store;
        _revisions = revisions;
        store.Run("CREATE TABLE IF NOT EXISTS maps (path TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID");
    }

    public long WrittenPaths { get; private set; }

    /// <summary>The range of <see cref="Within"/>.</summary>
    public static object?[] RangeOf(string tree, ReadOnlySpan<string> path) =>
        MapRow.PathOf([tree, .. path]) is var map ? [map, MapRow.End(map)] : [];

    /// <summary>SQL for so many times the same, each with the next two parameters.</summary>
    public static string Repeat(int times, string sql) => string.Join(", ", Enumerable.Range(0, times).Select(
        i => string.Format(CultureInfo.InvariantCulture, sql, 2 * i + 1, 2 * i + 2)));

    /// <summary>The first rows from one path up to another, as many as others can wait for.</summary>
    public (List<(string Path, string Value)> Rows, bool IsLast) ReadPage(string from, string to)
    {
        // No database reads more than it has to give.
        var sizes = _store.Rows(
            $"SELECT path, octet_length(value) FROM maps WHERE {Within} ORDER BY path LIMIT {MaxRows}",
            static row => (
                Path: row.GetString(0), Length: Convert.ToInt64(row.GetValue(1), CultureInfo.InvariantCulture)),
            from, to);
        var count = 0;
        var length = 0L;
        while (count < sizes.Count && length <= PageLength)
            length += sizes[count++].Length;
        var rows = count == 0 ? [] : _store.Rows(
            "SELECT path, value FROM maps WHERE path >= $1 AND path <= $2 ORDER BY path",
            static row => (row.GetString(0), row.GetString(1)), from, sizes[count - 1].Path);
        return (rows, count == sizes.Count && count < MaxRows);
    }

    /// <summary>Whether there is any row from one path up to another.</summary>
    public bool Has(string from, string to) =>
        _store.Value($"SELECT 1 FROM maps WHERE {Within} LIMIT 1", from, to) is not null;

    /// <summary>Those among the maps that have any row, themselves or below them.</summary>
    public HashSet<string> Present(IReadOnlyCollection<string> maps) => [.. _store.Rows(
        Presents[maps.Count], static row => row.GetString(0),
        [.. maps.SelectMany(static map => new[] { map, MapRow.End(map) })])];

    /// <summary>Of each map on the way to a node, the row that would have the next name.</summary>
    public MapRow?[] FindOnTheWay(string[] path)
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
            [.. maps.Zip(path).SelectMany(static on => new[] { on.First, MapRow.PathOf(on.First, on.Second) })]);
        return found;
    }

    /// <summary>Those rows of a map that may have these names, in order.</summary>
    public List<MapRow> Find(string map, IReadOnlyCollection<string> names) => FindBetween(
        map, MapRow.PathOf(map, names.Min(NodePath.StoredOrder)!),
        MapRow.PathOf(map, names.Max(NodePath.StoredOrder)!));

    /// <summary>The rows of a map from the one that would begin with a path up to another.</summary>
    public List<MapRow> FindBetween(string map, string first, string last) => _store.Rows(
        """
        SELECT path, value FROM maps WHERE path <= $3 AND path >=
            COALESCE((SELECT MAX(path) FROM maps WHERE path >= $1 AND path <= $2), $2)
        ORDER BY path
        """,
        static row => new MapRow(row.GetString(0), MapRow.Parse(row.Utf8(1))), map, first, last);

    /// <summary>Changes the values of a map that are no maps themselves.</summary>
    /// <param name="rows">All that may have their names, in order.</param>
    /// <param name="values">Null removes one.</param>
    public void Put(string map, List<MapRow> rows, IEnumerable<KeyValuePair<string, object?>> values)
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
    public void Remove(string from, string to)
    {
        if (_revisions is null)
            _store.Run($"DELETE FROM maps WHERE {Within}", from, to);
        else
            _revisions.MarkRemoved(_store.Rows(
                $"DELETE FROM maps WHERE {Within} RETURNING path", static row => row.GetString(0), from, to));
    }

    public void Insert(IEnumerable<MapRow> rows)
    {
        foreach (var some in rows.Select(static row => (row.Path, Value: row.ToJson())).Chunk(Group))
        {
            // A path is stored once more with its revision, and in the index of these.
            WrittenPaths += some.Sum(row => (_revisions is null ? 1 : 3) * row.Path.Length);
            _store.Run(Inserts[some.Length], [.. some.SelectMany(static row => new[] { row.Path, row.Value })]);
            _revisions?.Mark(some.Select(static row => row.Path));
        }
    }
}
