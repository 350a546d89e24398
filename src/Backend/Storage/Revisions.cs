namespace Backend;

/// <summary>Stores the revision of each row of users' nodes: the number of the commit that has changed it last. With
/// it, devices fetch only what has changed since their last revision. Each start of the server begins a new history of
/// revisions, from which the server notices that a device knows commits that were lost, as after a backup was
/// restored.</summary>
internal sealed class Revisions
{
    /// <summary>A path after all others, which begin with a tree's name.</summary>
    private const string AfterAllPaths = "~";

    /// <summary>How many histories are kept. A device whose last revision is from an older one reads all its nodes
    /// again.</summary>
    private const int MaxHistories = 1000;

    private const int RowsPerStatement = 50;

    /// <summary>How many revisions are searched for a page, since an account may have a million outside the
    /// node.</summary>
    private const int MaxSearchedRows = 5000;
    private const string LastCommit = "COALESCE((SELECT number FROM commits ORDER BY number DESC LIMIT 1), 0)";

    /// <summary>The statements that store revisions, by the number of rows.</summary>
    private static readonly string[] MarkStatements =
    [
        .. Enumerable.Range(0, RowsPerStatement + 1).Select(static rows => $"""
            WITH written (path, owner) AS (VALUES {MapTable.RepeatSql(rows, "(${0}, ${1})")})
            INSERT INTO revisions SELECT path, owner, {LastCommit} + 1 FROM written WHERE true
            ON CONFLICT (path) DO UPDATE SET revision = excluded.revision
            """),
    ];

    private readonly CloudStore _store;

    public Revisions(CloudStore store)
    {
        _store = store;
        store.Execute("""
            CREATE TABLE IF NOT EXISTS revisions (path TEXT PRIMARY KEY, owner TEXT NOT NULL, revision INTEGER NOT NULL)
            WITHOUT ROWID
            """);
        store.Execute("CREATE INDEX IF NOT EXISTS revisions_by_owner ON revisions (owner, revision, path)");
        store.Execute("""
            CREATE TABLE IF NOT EXISTS histories (
                number INTEGER PRIMARY KEY, name TEXT NOT NULL, begun INTEGER NOT NULL
            )
            """);
    }

    /// <summary>Records that rows were removed. For each map, only its first row keeps a revision.</summary>
    /// <param name="end">The end of the removed range. If it lies within a map, the rows of that map from this path on
    /// still exist.</param>
    public void MarkRemoved(List<string> paths, string end)
    {
        MarkWritten(paths.Select(MapRow.MapPathOf).Distinct());
        foreach (var map in paths.Where(static path => path[^1] != '/').Select(MapRow.MapPathOf).Distinct())
        {
            var first = MapRow.PathOf(map, "");
            Delete(first, end.StartsWith(first, StringComparison.Ordinal) ? end : MapRow.EndOfValues(map));
        }
    }

    /// <summary>Records that rows were written.</summary>
    public void MarkWritten(IEnumerable<string> paths)
    {
        foreach (var group in paths.Select(static path => (Path: path, Owner: OwnerOf(path)))
            .Where(static map => map.Owner is not null).Chunk(RowsPerStatement))
        {
            _store.ExecuteDeferred(
                MarkStatements[group.Length], [.. group.SelectMany(static map => new[] { map.Path, map.Owner })]);
        }
    }

    /// <summary>Deletes the revisions of a range of rows, if no device needs to know that they were removed.</summary>
    public void Delete(string from, string to) =>
        _store.ExecuteDeferred($"DELETE FROM revisions WHERE {MapTable.RangeCondition}", from, to);

    /// <summary>Deletes some revisions of a user's rows. Returns false if there are no more.</summary>
    public bool DeleteBatch(string owner)
    {
        var (revision, path) = _store.Query(
            $"""
            SELECT revision, path FROM revisions WHERE owner = $1
            ORDER BY revision, path LIMIT 1 OFFSET {NodeStore.DeleteBatchSize}
            """,
            static row => (row.GetInt64(0), row.GetString(1)), owner).FirstOrDefault((long.MaxValue, ""));
        _store.Execute(
            "DELETE FROM revisions WHERE owner = $1 AND (revision, path) < ($2, $3)", owner, revision, path);
        return revision < long.MaxValue;
    }

    /// <summary>Returns the next page of changes in a node, in the order of their revisions. For its rows, see
    /// <see cref="ChangedRow"/>.</summary>
    /// <param name="lastPage">The history, revision and path at which the device's last page has ended.</param>
    public SortedDictionary<string, object> Read(string owner, string tree, string[] path, CallData lastPage)
    {
        var history = _store.QueryText("SELECT name FROM histories ORDER BY number DESC LIMIT 1");
        var newestCommit = _store.QueryNumber($"SELECT {LastCommit}");
        var (revision, after) = IsKnown(lastPage.GetText("history"), lastPage.GetNumber("revision"))
            ? (lastPage.GetNumber("revision"), lastPage.GetText("after")) : (0, "");
        var isNew = revision == 0 && after.Length == 0;
        var begin = (revision, after);
        var node = MapRow.PathOf([tree, .. path]);
        ChangedRowWriter rows = new(node);
        // The rows come in the order of the inner query. Another one outside would read the values of all.
        _store.ReadWhile(
            $"""
            SELECT revision, path, COALESCE((SELECT {ChangedRowWriter.ShortValues} FROM maps
                    WHERE maps.path = searched.path), ''),
                COALESCE((SELECT path FROM maps WHERE maps.path > searched.path ORDER BY maps.path LIMIT 1), '')
            FROM (
                SELECT revision, path FROM revisions
                WHERE owner = $1 AND (revision, path) > ($2, $3) AND revision <= $6
                ORDER BY revision, path LIMIT {MaxSearchedRows}) AS searched
            WHERE path >= $4 AND path < $5 LIMIT {MapTable.MaxRowsOfPage}
            """,
            row =>
            {
                if (!rows.TryAdd(row.GetUtf8(1), row.GetUtf8(2), row.GetUtf8(3)))
                    return false;
                (revision, after) = (row.GetInt64(0), row.GetString(1));
                return true;
            },
            owner, revision, after, node, MapRow.EndOfMap(node), newestCommit);
        if (rows.LacksValues)
            rows.AddValues(_store.QueryText("SELECT value FROM maps WHERE path = $1", after) ?? "");
        if (!rows.IsFull)
            (revision, after) = FindEndOfSearch(owner, begin, newestCommit);
        return CallData.CreateMap(
            ("history", history), ("revision", revision), ("after", after), ("rows", rows.Text),
            ("isNew", isNew ? true : null), ("isLast", after == AfterAllPaths ? true : null));
    }

    /// <summary>Returns where the search for a page has ended, and the next one goes on.</summary>
    private (long Revision, string Path) FindEndOfSearch(
        string owner, (long Revision, string Path) begin, long newestCommit) => _store.Query(
        $"""
        SELECT revision, path FROM revisions WHERE owner = $1 AND (revision, path) > ($2, $3) AND revision <= $4
        ORDER BY revision, path LIMIT 1 OFFSET {MaxSearchedRows - 1}
        """,
        static row => (row.GetInt64(0), row.GetString(1)), owner, begin.Revision, begin.Path, newestCommit)
        .FirstOrDefault((newestCommit, AfterAllPaths));

    /// <summary>Returns the uid of a row's owner; null if it belongs to everybody. After "users/", a control character
    /// begins the name of a row of all users, which has no owner.</summary>
    private static string? OwnerOf(string path) => NodeNames.FindOwner(path.Split('/')) is { Length: > 0 } owner
        && owner[0] > ' ' ? owner : null;

    /// <summary>Whether the database still contains all commits up to a revision. False after a backup was restored, or
    /// if a power cut has undone the last commits.</summary>
    private bool IsKnown(string history, long revision) => _store.QueryValue(
        """
        SELECT 1 FROM histories WHERE name = $1 AND $2 <=
            COALESCE((SELECT begun FROM histories AS later WHERE later.number = histories.number + 1), $2)
        """, history, revision) is not null;

    /// <summary>Begins a new history, at each start of a server.</summary>
    public void BeginHistory()
    {
        var number = 1 + _store.QueryNumber("SELECT MAX(number) FROM histories");
        if (number == 1)
        {
            // The file was repaired, or belonged to a single computer before, so it has no revisions yet.
            for (var paths = NextPaths(""); paths.Count > 0; paths = NextPaths(paths[^1]))
                MarkWritten(paths);
            _store.Execute($"INSERT INTO commits VALUES ({LastCommit} + 1, $1, '{{}}')", NodeNames.DefaultTree);
        }

        _store.Execute($"INSERT INTO histories VALUES ($1, $2, {LastCommit})", number, Secrets.Create());
        _store.Execute("DELETE FROM histories WHERE number <= $1", number - MaxHistories);

        List<string> NextPaths(string after) => _store.Query(
            "SELECT path FROM maps WHERE path > $1 ORDER BY path LIMIT 1000", static row => row.GetString(0), after);
    }
}
