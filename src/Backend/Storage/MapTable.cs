using System.Data.Common;
using System.Globalization;

namespace Backend;

/// <summary>The table "maps", in which all nodes are stored as rows: see <see cref="MapRow"/>. While the cloud runs,
/// only this class changes the table.</summary>
internal sealed class MapTable
{
    /// <summary>The condition for a range of paths. With <see cref="RangeOf"/>, it selects a map and all inner
    /// maps.</summary>
    public const string RangeCondition = "path >= $1 AND path < $2";

    /// <summary>The size of a page in bytes. The last row may exceed it.</summary>
    public const int PageLength = 64 << 10;
    public const int MaxRowsOfPage = 500;

    /// <summary>How many rows a statement writes, since each statement to a remote database takes time.</summary>
    public const int RowsPerStatement = 50;

    /// <summary>How many rows of a map are found in the same query as other things. Most maps have fewer.</summary>
    public const int MaxRowsFound = 20;

    /// <summary>The SQL for the path of the row that would contain a name in a map; null if there is none. Its
    /// parameters are those of <see cref="RangesOf"/>.</summary>
    private const string LastRowQuery =
        "(SELECT path FROM maps WHERE path >= ${0} AND path <= ${1} ORDER BY path DESC LIMIT 1)";

    private const string EmptyMap = "{}";

    /// <summary>The statements that insert rows, by the number of rows.</summary>
    private static readonly string[] Inserts =
    [
        .. Enumerable.Range(0, RowsPerStatement + 1).Select(static rows => $"""
            INSERT INTO maps VALUES {RepeatSql(rows, "(${0}, ${1})")}
            ON CONFLICT (path) DO UPDATE SET value = excluded.value
            """),
    ];

    /// <summary>The statements that count the first rows of maps, by the number of maps.</summary>
    private static readonly string[] CountQueries =
    [
        .. Enumerable.Range(0, RowsPerStatement + 1).Select(static maps => $"""
            WITH asked (low, high) AS (VALUES {RepeatSql(maps, "(${0}, ${1})")})
            SELECT low, (SELECT COUNT(*) FROM
                (SELECT 1 FROM maps WHERE path >= low AND path < high LIMIT {MaxRowsFound}) AS found) FROM asked
            """),
    ];

    /// <summary>The statements of <see cref="Find"/>, by the number of names.</summary>
    private static readonly string?[] RowQueries = new string?[RowsPerStatement + 1];

    /// <summary>The statements of <see cref="FindAncestor"/>, by the number of names.</summary>
    private static readonly string?[] AncestorQueries = new string?[Tree.MaxDepth + 2];

    private readonly CloudStore _store;
    private readonly Revisions? _revisions;

    /// <param name="revisions">Records all changes, so that devices can fetch them; null if no device does.</param>
    public MapTable(CloudStore store, Revisions? revisions)
    {
        _store = store;
        _revisions = revisions;
        // Not "WITHOUT ROWID", as most tables: SQLite would read long values of other rows to compare their paths.
        store.Execute("CREATE TABLE IF NOT EXISTS maps (path TEXT PRIMARY KEY, value TEXT NOT NULL)");
    }

    /// <summary>The length of the paths of all rows that were written so far, in characters.</summary>
    public long WrittenPathLength { get; private set; }

    /// <summary>Returns the parameters of <see cref="RangeCondition"/> for a node.</summary>
    public static object?[] RangeOf(string tree, ReadOnlySpan<string> path)
    {
        var map = MapRow.PathOf([tree, .. path]);
        return [map, MapRow.EndOfMap(map)];
    }

    /// <summary>Repeats a piece of SQL, each time with the next two parameters.</summary>
    public static string RepeatSql(int times, string sql) => string.Join(", ", Enumerable.Range(0, times).Select(
        i => string.Format(CultureInfo.InvariantCulture, sql, 2 * i + 1, 2 * i + 2)));

    /// <summary>Returns the first rows of a range, up to the size of a page.</summary>
    public (List<(string Path, string Value)> Rows, bool IsLast) ReadPage(string from, string to)
    {
        // Read the lengths first, so that no more values are read than are needed.
        var sizes = _store.Query(
            $"SELECT path, octet_length(value) FROM maps WHERE {RangeCondition} ORDER BY path LIMIT {MaxRowsOfPage}",
            static row => (
                Path: row.GetString(0), Length: Convert.ToInt64(row.GetValue(1), CultureInfo.InvariantCulture)),
            from, to);
        var count = 0;
        var length = 0L;
        while (count < sizes.Count && length <= PageLength)
            length += sizes[count++].Length;
        var rows = count == 0 ? [] : _store.Query(
            "SELECT path, value FROM maps WHERE path >= $1 AND path <= $2 ORDER BY path",
            static row => (row.GetString(0), row.GetString(1)), from, sizes[count - 1].Path);
        return (rows, count == sizes.Count && count < MaxRowsOfPage);
    }

    /// <summary>Whether a range has any row.</summary>
    public bool Has(string from, string to) =>
        _store.QueryValue($"SELECT 1 FROM maps WHERE {RangeCondition} LIMIT 1", from, to) is not null;

    /// <summary>Returns those of these maps that exist, with the number of their rows, counted up to
    /// <see cref="MaxRowsFound"/>.</summary>
    public Dictionary<string, int> CountRows(IEnumerable<string> maps)
    {
        object?[] ranges = [.. maps.Distinct().SelectMany(static map => new[] { map, MapRow.EndOfMap(map) })];
        return _store.Query(
            CountQueries[ranges.Length / 2], static row => (Map: row.GetString(0), Rows: (int)row.GetInt64(1)), ranges)
            .Where(static map => map.Rows > 0).ToDictionary();
    }

    /// <summary>Returns the row of the innermost map above a node, and the index in the path of the name that the row
    /// would contain. Skips maps that have no such row. Only this row can contain the node, or a list in which it lies.
    /// The rows of the other maps aren't read, since each may be long. Also returns the paths of the node's own first
    /// rows, up to <see cref="MaxRowsFound"/>, so that a write needn't ask for them separately.</summary>
    public (int Index, MapRow? Row, List<string> OwnRows) FindAncestor(string[] path)
    {
        // No node can lie that deep.
        if (path.Length >= AncestorQueries.Length)
            return (-1, null, []);
        var maps = new string[path.Length];
        for (var i = 0; i < path.Length; i++)
            maps[i] = MapRow.PathOf(path.AsSpan(0, i));
        // The search begins with the innermost map, and ends with the first row that it finds.
        var sql = AncestorQueries[path.Length] ??= $"""
            SELECT path, value FROM maps WHERE path = COALESCE({RepeatSql(path.Length, LastRowQuery)}, NULL)
            UNION ALL SELECT path, '{EmptyMap}' FROM
                (SELECT path FROM maps WHERE path >= ${2 * path.Length + 1} AND path < ${2 * path.Length + 2}
                ORDER BY path LIMIT {MaxRowsFound}) AS own
            """;
        var map = MapRow.PathOf(path);
        var rows = _store.Query(sql, ReadRow, [.. RangesOf(maps.Zip(path).Reverse()), map, MapRow.EndOfMap(map)]);
        var row = rows.Find(row => !row.Path.StartsWith(map, StringComparison.Ordinal));
        return (
            row is null ? -1 : Array.IndexOf(maps, MapRow.MapPathOf(row.Path)), row,
            [.. rows.Where(r => r != row).Select(static r => r.Path)]);
    }

    /// <summary>Returns the rows of a map that may contain these names, in order. Reads no others, since a map may have
    /// thousands.</summary>
    public List<MapRow> Find(string map, IReadOnlyCollection<string> names)
    {
        var sql = RowQueries[names.Count] ??= $"""
            SELECT path, value FROM maps WHERE path IN ({RepeatSql(names.Count, LastRowQuery)}) ORDER BY path
            """;
        return _store.Query(sql, ReadRow, RangesOf(names.Select(name => (map, name))));
    }

    /// <summary>Returns the rows of a map that overlap a range of paths.</summary>
    public List<MapRow> FindBetween(string map, string first, string last) => _store.Query(
        """
        SELECT path, value FROM maps WHERE path <= $3 AND path >=
            COALESCE((SELECT path FROM maps WHERE path >= $1 AND path <= $2 ORDER BY path DESC LIMIT 1), $2)
        ORDER BY path
        """,
        ReadRow, map, first, last);

    /// <summary>Changes values of a map that aren't maps themselves.</summary>
    /// <param name="rows">All rows that may contain their names, in order.</param>
    /// <param name="values">The new values; null removes one.</param>
    public void Put(string map, List<MapRow> rows, IEnumerable<KeyValuePair<string, object?>> values)
    {
        HashSet<MapRow> changed = new(ReferenceEqualityComparer.Instance);
        HashSet<string> changedNames = [];
        var storedCounts = rows.ToDictionary(static row => row.Path, static row => row.Values.Count);
        foreach (var (name, value) in values)
        {
            changedNames.Add(name);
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
            _store.ExecuteDeferred("DELETE FROM maps WHERE path = $1", row.Path);
            // Its names now belong to the row before it.
            // The range contains only this path.
            if (row.Path != map)
                _revisions?.Delete(row.Path, row.Path + ' ');
            _revisions?.MarkWritten([(row.Path == map ? null : FindRow(map, row.FirstName)) ?? map]);
        }

        // A long text isn't written again if the new values beside it get a row of their own.
        Insert(changed.SelectMany(static row => row.Split()).Where(
            part => storedCounts.GetValueOrDefault(part.Path) != part.Values.Count
                || part.Values.Keys.Any(changedNames.Contains)));
    }

    /// <summary>Returns the parameters of <see cref="LastRowQuery"/> for each name in a map.</summary>
    private static object?[] RangesOf(IEnumerable<(string Map, string Name)> names) =>
        [.. names.SelectMany(static on => new[] { on.Map, MapRow.PathOf(on.Map, on.Name) })];

    private static MapRow ReadRow(DbDataReader row)
    {
        var values = row.GetUtf8(1);
        return new(row.GetString(0), MapRow.Parse(values)) { StoredLength = values.Length };
    }

    /// <summary>Returns the path of the row that would contain a name; null if the map has none.</summary>
    private string? FindRow(string map, string name) => _store.QueryText(
        "SELECT path FROM maps WHERE path >= $1 AND path <= $2 ORDER BY path DESC LIMIT 1",
        map, MapRow.PathOf(map, name));

    /// <summary>Removes all rows of a range.</summary>
    /// <param name="paths">The paths of all these rows, if they are known. A database on a server then needn't be asked
    /// for them.</param>
    public void Remove(string from, string to, List<string>? paths = null)
    {
        if (_revisions is null || paths is not null)
        {
            _store.ExecuteDeferred($"DELETE FROM maps WHERE {RangeCondition}", from, to);
            _revisions?.MarkRemoved(paths!, to);
        }
        else
        {
            _revisions.MarkRemoved(_store.Query(
                $"DELETE FROM maps WHERE {RangeCondition} RETURNING path",
                static row => row.GetString(0), from, to), to);
        }
    }

    public void Insert(IEnumerable<MapRow> rows) => Insert(rows.Select(static row => (row.Path, row.ToJson())));

    public void Insert(IEnumerable<(string Path, string Value)> rows)
    {
        foreach (var group in rows.Chunk(RowsPerStatement))
        {
            // The table's index stores each path again, and so do the table of revisions and its index.
            WrittenPathLength += group.Sum(row => (_revisions is null ? 2 : 4) * row.Path.Length);
            _store.ExecuteDeferred(
                Inserts[group.Length], [.. group.SelectMany(static row => new[] { row.Path, row.Value })]);
            _revisions?.MarkWritten(group.Select(static row => row.Path));
        }
    }
}
