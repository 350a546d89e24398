using System.Data.Common;
using System.Globalization;

namespace Backend;

/// <summary>A whole node is replaced by a value; by none, it is removed.</summary>
internal readonly record struct NodeWrite(string[] Path, object? Value)
{
    public static List<object?> ToData(IEnumerable<NodeWrite> writes) =>
        [.. writes.Select(static w => CallData.Of(("path", NodePath.Join(w.Path)), ("value", w.Value)))];

    public static List<NodeWrite> FromData(object? data) =>
        [.. Tree.Children(data).Select(static i => new CallData(i.Value)).Select(
            static w => new NodeWrite(NodePath.Split(w.Text("path")), w["value"]))];
}

/// <summary>The nodes of all databases in the shared file: one row for each value that is no map, and one for each
/// list.</summary>
internal sealed class NodeStore
{
    /// <summary>A node with all that is below it, as a range of the primary key: "/" is followed by "0".</summary>
    public const string Within = "instance = $1 AND path >= $2 AND path < $3 AND (path = $2 OR path >= $4)";

    /// <summary>No path begins with anything that comes after this.</summary>
    public const string Last = "\U0010FFFF\U0010FFFF";

    /// <summary>Rows of one statement: each takes its time on the way to a database elsewhere.</summary>
    private const int Group = 50;

    /// <summary>Characters of a value with its name, on average. Few learners have a single one that long.</summary>
    private const int OfValue = 64;

    /// <summary>Rows that are taken away at once.</summary>
    public const int Piece = 2000;

    /// <summary>By the number of rows.</summary>
    private static readonly string[] Inserts =
    [
        .. Enumerable.Range(0, Group + 1).Select(static rows => "INSERT INTO nodes VALUES " + string.Join(
            ", ", Enumerable.Range(0, rows).Select(static i => $"($1, ${3 * i + 2}, ${3 * i + 3}, ${3 * i + 4})"))),
    ];

    /// <summary>Which of so many paths have anything at or below them. Asked like this, no database thinks of reading
    /// all that it has.</summary>
    private static readonly string[] Presents =
    [
        .. Enumerable.Range(0, Group + 1).Select(static paths => $"""
            WITH asked (path) AS (VALUES {string.Join(", ", Enumerable.Range(2, paths).Select(static i => $"(${i})"))})
            SELECT path FROM asked WHERE
                (SELECT MIN(path) FROM nodes WHERE instance = $1 AND path >= asked.path) = asked.path OR
                (SELECT MIN(path) FROM nodes WHERE instance = $1 AND path >= asked.path || '/') < asked.path || '0'
            """),
    ];

    private readonly CloudStore _store;
    private long _room = long.MaxValue;
    private bool _isLimited;

    public NodeStore(CloudStore store)
    {
        _store = store;
        store.Run("""
            CREATE TABLE IF NOT EXISTS nodes (
                instance TEXT NOT NULL, path TEXT NOT NULL, kind TEXT NOT NULL, value BLOB, PRIMARY KEY (instance, path)
            ) WITHOUT ROWID
            """);
    }

    /// <summary>What it takes to find a node with all that is below it.</summary>
    public static object?[] RangeOf(string instance, ReadOnlySpan<string> path) =>
        NodePath.Join(path) is var at ? [instance, at, End(at), Inner(at)] : [];

    public static CloudException TooMuch => new(CloudError.InvalidArgument, "That is too much at once.");

    /// <param name="most">One with more values than that is refused.</param>
    public object? Read(string instance, ReadOnlySpan<string> path, int most = int.MaxValue) =>
        TryRead(instance, path, most, out var value) ? value : throw TooMuch;

    /// <summary>False if there are more values than that.</summary>
    public bool TryRead(string instance, ReadOnlySpan<string> path, int most, out object? value)
    {
        value = null;
        List<(string Path, object? Value)> rows = [];
        var taken = ReadWithin(
            instance, NodePath.Join(path), Math.Min(most, _room), (below, read) => rows.Add((below, read)));
        _room -= taken ?? rows.Count;
        if (taken is null)
            return false;
        value = rows is [{ Path: "", Value: { } single }] ? single : NodeRows.Join(rows);
        return true;
    }

    /// <summary>As it goes over a connection.</summary>
    public Stream ReadJson(string instance, ReadOnlySpan<string> path, int most)
    {
        NodeJson json = new();
        try
        {
            return ReadWithin(instance, NodePath.Join(path), most, json.Add) is null ? throw TooMuch : json.Finish();
        }
        catch
        {
            json.Dispose();
            throw;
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
    public void Write(string instance, NodeWrite write)
    {
        var at = NodePath.Join(write.Path);
        TakeRoom(at, write.Value);
        _store.Run($"DELETE FROM nodes WHERE {Within}", instance, at, End(at), Inner(at));
        if (write.Path.Length > 1)
            ClearAbove(instance, write);
        Insert(instance, RowsOf(at, write.Value));
    }

    /// <summary>Whether there is anything at or below this path.</summary>
    public bool Has(string instance, ReadOnlySpan<string> path)
    {
        var at = NodePath.Join(path);
        return _store.Value(
            $"SELECT 1 FROM nodes WHERE {Within} LIMIT 1", instance, at, End(at), Inner(at)) is not null;
    }

    /// <summary>How many rows it has.</summary>
    /// <param name="most">There may be more.</param>
    public int Count(string instance, ReadOnlySpan<string> path, int most) => (int)_store.Number(
        $"SELECT COUNT(*) FROM (SELECT 1 FROM nodes WHERE {Within} LIMIT $5) AS found",
        [.. RangeOf(instance, path), (long)most]);

    /// <summary>Whether it takes long to take this node away.</summary>
    public bool IsLarge(string instance, ReadOnlySpan<string> path) => EndOfPiece(instance, path) is not null;

    /// <summary>Takes a piece of it away, if it is still large.</summary>
    public void TakePiece(string instance, ReadOnlySpan<string> path)
    {
        // With both ends, a database would look through all up to the farther one.
        if (EndOfPiece(instance, path) is { } end && NodePath.Join(path) is var at)
            _store.Run($"DELETE FROM nodes WHERE {Within}", instance, at, end, Inner(at));
    }

    /// <summary>Writes as much as finds nothing in its place, and tells what that was.</summary>
    public List<NodeWrite> Add(string instance, NodeWrite write)
    {
        if (!Has(instance, write.Path))
        {
            Write(instance, write);
            return [write];
        }

        List<NodeWrite> missing = [.. MissingIn(instance, write)];
        foreach (var (path, value) in missing)
            TakeRoom(NodePath.Join(path), value);
        Insert(instance, missing.SelectMany(static m => RowsOf(NodePath.Join(m.Path), m.Value)));
        return missing;
    }

    /// <summary>The next ones in order, of whatever node.</summary>
    public List<string> PathsAfter(string instance, string path, int most) => _store.Rows(
        "SELECT path FROM nodes WHERE instance = $1 AND path > $2 ORDER BY path LIMIT $3",
        static row => row.GetString(0), instance, path, (long)most);

    private string? EndOfPiece(string instance, ReadOnlySpan<string> path) => _store.Text(
        $"SELECT path FROM nodes WHERE {Within} ORDER BY path LIMIT 1 OFFSET $5",
        [.. RangeOf(instance, path), (long)Piece]);

    private void TakeRoom(string path, object? value)
    {
        if (_isLimited && (_room -= TreeSize.Of(value, path.Length).Room) < 0)
            throw TooMuch;
    }

    /// <summary>The first key after all that is below a path.</summary>
    public static string End(string path) => path.Length == 0 ? Last : path + "0";

    /// <summary>What all that is below a path begins with.</summary>
    public static string Inner(string path) => path.Length == 0 ? "" : path + "/";

    /// <summary>A value above would hide what is written below it, and a list without items is none.</summary>
    private void ClearAbove(string instance, NodeWrite write)
    {
        var above = Enumerable.Range(1, write.Path.Length - 1)
            .Select(n => NodePath.Join(write.Path.AsSpan(0, n))).ToList();
        if (write.Value is not null)
        {
            var places = string.Join(", ", above.Select(static (_, i) => $"${i + 2}"));
            _store.Run(
                $"DELETE FROM nodes WHERE instance = $1 AND path IN ({places}) AND kind <> 'L'", [instance, .. above]);
            return;
        }

        above.Reverse();
        foreach (var path in above)
            _store.Run("""
                DELETE FROM nodes WHERE instance = $1 AND path = $2 AND kind = 'L' AND
                    NOT EXISTS (SELECT 1 FROM nodes WHERE instance = $1 AND path >= $4 AND path < $3)
                """, instance, path, End(path), Inner(path));
    }

    /// <summary>Of something that is there.</summary>
    private IEnumerable<NodeWrite> MissingIn(string instance, NodeWrite write)
    {
        if (write.Value is not SortedDictionary<string, object> map || _store.Value(
            "SELECT 1 FROM nodes WHERE instance = $1 AND path = $2", instance, NodePath.Join(write.Path)) is not null)
            yield break;
        foreach (var group in map.Chunk(Group))
        {
            var children = group.ToDictionary(
                child => NodePath.Join([.. write.Path, child.Key]),
                child => new NodeWrite([.. write.Path, child.Key], child.Value));
            var present = _store.Rows(
                Presents[group.Length], static row => row.GetString(0), [instance, .. children.Keys]);
            foreach (var missing in children.Where(child => !present.Contains(child.Key)))
                yield return missing.Value;
            foreach (var inner in present.SelectMany(path => MissingIn(instance, children[path])))
                yield return inner;
        }
    }

    /// <returns>How many values there were. A long text counts as many, for it takes as much memory. None if that is
    /// more than wanted.</returns>
    private long? ReadWithin(string instance, string at, long most, Action<string, object?> hear)
    {
        var (above, count, length) = (Inner(at).Length, 0L, 0L);
        _store.While(
            $"SELECT path, kind, value FROM nodes WHERE {Within} ORDER BY path LIMIT $5",
            row =>
            {
                var (below, value) = (PathOf(row, above), ValueOf(row));
                length += below.Length + ((value as string)?.Length ?? 0);
                count = Math.Max(count + 1, length / OfValue);
                if (count <= most)
                    hear(below, value);
                return count <= most;
            },
            instance, at, End(at), Inner(at), most + 1);
        return count <= most ? count : null;
    }

    public void Insert(string instance, IEnumerable<(string Path, string Kind, string Value)> rows)
    {
        var values = new object?[1 + 3 * Group];
        values[0] = instance;
        var count = 0;
        foreach (var (path, kind, value) in rows)
        {
            (values[3 * count + 1], values[3 * count + 2], values[3 * count + 3]) = (path, kind, value);
            if (++count < Group)
                continue;
            _store.Run(Inserts[Group], values);
            count = 0;
        }

        if (count > 0)
            _store.Run(Inserts[count], values.AsSpan(0, 1 + 3 * count));
    }

    /// <summary>In the order of their paths.</summary>
    public static IEnumerable<(string Path, string Kind, string Value)> RowsOf(string path, object? value)
    {
        switch (value)
        {
            case string text:
                yield return (path, "t", text);
                break;
            case bool flag:
                yield return (path, "b", flag ? "1" : "0");
                break;
            case long number:
                yield return (path, "i", number.ToString(CultureInfo.InvariantCulture));
                break;
            case double number:
                yield return (path, "d", number.ToString(CultureInfo.InvariantCulture));
                break;
            case IReadOnlyList<object?>:
                yield return (path, "L", "");
                break;
        }

        foreach (var (key, child) in Tree.Children(value))
            foreach (var row in RowsOf(path.Length == 0 ? key : $"{path}/{key}", child))
                yield return row;
    }

    private static string PathOf(DbDataReader row, int above) =>
        row.GetString(0) is var path && path.Length > above ? path[above..] : "";

    /// <summary>None for the mark of a list. Older files hold numbers as such.</summary>
    private static object? ValueOf(DbDataReader row) => row.GetString(1) switch
    {
        "t" => row.GetString(2),
        "b" => Convert.ToInt64(row.GetValue(2), CultureInfo.InvariantCulture) != 0,
        "i" => Convert.ToInt64(row.GetValue(2), CultureInfo.InvariantCulture),
        "d" => Convert.ToDouble(row.GetValue(2), CultureInfo.InvariantCulture),
        _ => null,
    };
}
