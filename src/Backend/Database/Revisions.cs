namespace Backend;

/// <summary>Knows when each map in somebody's nodes has changed last, so that their devices only ask for what is new.
/// Every commit has a number, and a map the next one when it changes: its revision.</summary>
internal sealed class Revisions
{
    /// <summary>No path comes after it.</summary>
    private const string End = "~";

    /// <summary>A device that has asked last in an older one begins anew.</summary>
    private const int MaxHistories = 1000;

    private const int Group = 50;
    private const string Last = "COALESCE((SELECT MAX(number) FROM commits), 0)";

    /// <summary>Joined with a text, paths are no reason to look through the whole node for what is new.</summary>
    private const string News = """
        FROM revisions
        WHERE owner = $1 AND (revision, path) > ($2, $3) AND path || '' >= $4 AND path || '' < $5
        """;

    /// <summary>By the number of maps.</summary>
    private static readonly string[] Marks =
    [
        .. Enumerable.Range(0, Group + 1).Select(static maps => $"""
            INSERT INTO revisions VALUES {MapTable.Repeat(maps, $"(${{0}}, ${{1}}, {Last} + 1)")}
            ON CONFLICT (path) DO UPDATE SET revision = excluded.revision
            """),
    ];

    private readonly CloudStore _store;

    public Revisions(CloudStore store)
    {
        _store = store;
        store.Run("""
            CREATE TABLE IF NOT EXISTS revisions (path TEXT PRIMARY KEY, owner TEXT NOT NULL, revision INTEGER NOT NULL)
            WITHOUT ROWID
            """);
        store.Run("CREATE INDEX IF NOT EXISTS revisions_by_owner ON revisions (owner, revision, path)");
        store.Run("""
            CREATE TABLE IF NOT EXISTS histories (
                number INTEGER PRIMARY KEY, name TEXT NOT NULL, begun INTEGER NOT NULL
            )
            """);
    }

    /// <summary>These rows were removed. Of each map, its first row goes on to tell it.</summary>
    public void MarkRemoved(List<string> paths)
    {
        Mark(paths.Select(MapRow.MapOf).Distinct());
        foreach (var map in paths.Where(static path => path[^1] != '/').Select(MapRow.MapOf).Distinct())
            Forget(MapRow.PathOf(map, ""), MapRow.EndOfValues(map));
    }

    /// <summary>These rows were written.</summary>
    public void Mark(IEnumerable<string> paths)
    {
        foreach (var some in paths.Select(static path => (Path: path, Owner: OwnerOf(path)))
            .Where(static map => map.Owner is not null).Chunk(Group))
            _store.Run(Marks[some.Length], [.. some.SelectMany(static map => new[] { map.Path, map.Owner })]);
    }

    /// <summary>Nobody will ask for these rows any more, not even whether they were removed.</summary>
    public void Forget(string from, string to) =>
        _store.Run($"DELETE FROM revisions WHERE {MapTable.Within}", from, to);

    public void Forget(string owner) => _store.Run("DELETE FROM revisions WHERE owner = $1", owner);

    /// <summary>The next page of what is new in a node, in the order in which it was written. Each row comes with the
    /// path of the next one, and is empty if it was removed.</summary>
    /// <param name="known">The last page that the device has. A new history tells that it begins anew.</param>
    public SortedDictionary<string, object> Read(string owner, string tree, string[] path, CallData known)
    {
        var history = _store.Text("SELECT name FROM histories ORDER BY number DESC LIMIT 1");
        var last = _store.Number($"SELECT {Last}");
        var (revision, after) = IsKnown(known.Text("history"), known.Number("revision"))
            ? (known.Number("revision"), known.Text("after")) : (0, "");
        var isNew = revision == 0 && after.Length == 0;
        object?[] since = [owner, revision, after, .. MapTable.RangeOf(tree, path)];
        // No database reads more than it has to give.
        var length = 0L;
        var isLast = true;
        foreach (var next in _store.Rows(
            $"""
            SELECT revision, path, COALESCE((SELECT octet_length(value) FROM maps WHERE maps.path = revisions.path), 0)
            {News} AND revision <= $6 ORDER BY revision, path LIMIT {MapTable.MaxRows}
            """,
            static row => (Revision: row.GetInt64(0), Path: row.GetString(1), Length: Convert.ToInt64(row.GetValue(2))),
            [.. since, last]))
        {
            isLast = length == 0 || length + next.Length <= MapTable.PageLength;
            if (!isLast)
                break;
            revision = next.Revision;
            after = next.Path;
            length += next.Length + after.Length;
        }

        var rows = _store.Rows(
            $"""
            SELECT path, COALESCE((SELECT value FROM maps WHERE maps.path = revisions.path), ''),
                COALESCE((SELECT MIN(path) FROM maps WHERE maps.path > revisions.path), '')
            {News} AND (revision, path) <= ($6, $7) ORDER BY revision, path
            """,
            static row => new object?[] { row.GetString(0), row.GetString(1), row.GetString(2) },
            [.. since, revision, after]);
        isLast &= rows.Count < MapTable.MaxRows;
        if (isLast)
        {
            revision = last;
            after = End;
        }

        return CallData.Of(
            ("history", history), ("revision", revision), ("after", after),
            ("rows", rows.Count > 0 ? rows.SelectMany(static row => row).ToList() : null),
            ("isNew", isNew ? true : null), ("isLast", isLast ? true : null));
    }

    /// <summary>A row's owner, whose devices ask for it. Null if it is everybody's.</summary>
    private static string? OwnerOf(string path) => Access.OwnerOf(path.Split('/')) is { Length: > 0 } owner
        && owner[0] > ' ' ? owner : null;

    /// <summary>Whether all that was there at this revision is still part of what happened. Otherwise a backup was
    /// restored, or a power cut has taken back what nobody had been told is done.</summary>
    private bool IsKnown(string history, long revision) => _store.Value(
        """
        SELECT 1 FROM histories WHERE name = $1 AND $2 <=
            COALESCE((SELECT begun FROM histories AS later WHERE later.number = histories.number + 1), $2)
        """, history, revision) is not null;

    /// <summary>A server begins.</summary>
    public void BeginHistory()
    {
        var number = 1 + _store.Number("SELECT MAX(number) FROM histories");
        if (number == 1)
        {
            // The file was saved from a damaged one, or had no devices elsewhere before.
            for (var paths = NextPaths(""); paths.Count > 0; paths = NextPaths(paths[^1]))
                Mark(paths);
            _store.Run($"INSERT INTO commits VALUES ({Last} + 1, $1, '{{}}')", CloudCore.DefaultTree);
        }

        _store.Run($"INSERT INTO histories VALUES ($1, $2, {Last})", number, Secrets.New());
        _store.Run("DELETE FROM histories WHERE number <= $1", number - MaxHistories);

        List<string> NextPaths(string after) => _store.Rows(
            "SELECT path FROM maps WHERE path > $1 ORDER BY path LIMIT 1000", static row => row.GetString(0), after);
    }
}
