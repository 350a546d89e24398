using Microsoft.Data.Sqlite;

namespace Backend;

/// The nodes in the shared file: one row for each value that is no map. Every change gets a number, which other
/// devices follow. Used by one thread.
internal sealed class NodeStore(SqliteConnection connection, string device)
{
    private const char ListMark = 'L';

    public static void Create(SqliteConnection connection) => connection.Run("""
        CREATE TABLE IF NOT EXISTS nodes (
            instance TEXT NOT NULL, path TEXT NOT NULL, kind TEXT NOT NULL, value, PRIMARY KEY (instance, path)
        ) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS changes (
            number INTEGER PRIMARY KEY AUTOINCREMENT, instance TEXT NOT NULL, path TEXT NOT NULL, device TEXT NOT NULL
        );
        """);

    public long LastChange => Convert.ToInt64(connection.Read("SELECT COALESCE(MAX(number), 0) FROM changes"));

    /// What other devices have written after this number.
    public List<(long Number, string Instance, string[] Path)> ChangesAfter(long number)
    {
        List<(long, string, string[])> changes = [];
        using var command = connection.Command(
            "SELECT number, instance, path FROM changes WHERE number > $1 AND device <> $2 ORDER BY number", number, device);
        using var reader = command.ExecuteReader();
        while (reader.Read())
            changes.Add((reader.GetInt64(0), reader.GetString(1), NodePath.Split(reader.GetString(2))));
        return changes;
    }

    public object? Read(string instance, ReadOnlySpan<string> path)
    {
        var at = NodePath.Join(path);
        SortedDictionary<string, object> root = new(Tree.KeyOrder);
        HashSet<string> lists = [];
        using (var command = at.Length == 0
            ? connection.Command("SELECT path, kind, value FROM nodes WHERE instance = $1 ORDER BY path", instance)
            : connection.Command(
                "SELECT path, kind, value FROM nodes WHERE instance = $1 AND (path = $2 OR path >= $3 AND path < $4) ORDER BY path",
                instance, at, at + "/", at + "0"))
        using (var reader = command.ExecuteReader())
            while (reader.Read())
            {
                var inner = reader.GetString(0)[at.Length..].Trim('/');
                var kind = reader.GetString(1)[0];
                if (kind == ListMark)
                    lists.Add(inner);
                else if (inner.Length == 0)
                    return ValueOf(kind, reader);
                else
                    Put(root, inner, ValueOf(kind, reader));
            }

        return root.Count == 0 ? null : WithLists(root, "", lists);
    }

    /// All or nothing; the whole nodes are replaced.
    public void Write(string instance, IEnumerable<(string[] Path, object? Value)> values)
    {
        using var transaction = connection.BeginTransaction();
        foreach (var (path, value) in values)
            Write(instance, path, value);
        transaction.Commit();
    }

    /// Reads and writes with nobody in between.
    public object? Change(string instance, string[] path, Func<object?, (bool Write, object? Value)> change)
    {
        using var transaction = connection.BeginTransaction(deferred: false);
        var before = Read(instance, path);
        var (write, value) = change(before);
        if (write)
            Write(instance, path, value);
        transaction.Commit();
        return write ? value : before;
    }

    public bool HoldsUsers(string instance, string[] path)
    {
        var at = NodePath.Join(path);
        var prefix = at.Length == 0 ? "" : at + "/";
        return connection.Read("""
            SELECT 1 FROM nodes WHERE instance = $1 AND path >= $2 AND ($2 = '' OR path < $3) AND
                (instr('/' || path, '/users/') OR instr('/' || path, '/user_ids/')) LIMIT 1
            """, instance, prefix, at + "0") is not null;
    }

    /// Every node that belongs to this user, wherever it stands.
    public void DeleteUser(string instance, string uid)
    {
        List<string[]> owned = [];
        using (var command = connection.Command("SELECT path, value FROM nodes WHERE instance = $1", instance))
        using (var reader = command.ExecuteReader())
            while (reader.Read())
            {
                var path = reader.GetString(0).Split('/');
                var at = Array.IndexOf(path, "users");
                if (at >= 0 && at + 1 < path.Length && path[at + 1] == uid)
                    owned.Add(path[..(at + 2)]);
                else if (Array.IndexOf(path, "user_ids") >= 0 && Equals(reader.GetValue(1), uid))
                    owned.Add(path);
            }

        Write(instance, owned.DistinctBy(p => string.Join('/', p)).Select(p => (p, (object?)null)));
    }

    private void Write(string instance, string[] path, object? value)
    {
        var at = NodePath.Join(path);
        if (at.Length == 0)
            connection.Run("DELETE FROM nodes WHERE instance = $1", instance);
        else
            connection.Run(
                "DELETE FROM nodes WHERE instance = $1 AND (path = $2 OR path >= $3 AND path < $4)", instance, at, at + "/", at + "0");
        // A value above would hide what is written below it.
        for (var i = 1; i < path.Length && value is not null; i++)
            connection.Run(
                "DELETE FROM nodes WHERE instance = $1 AND path = $2 AND kind <> 'L'", instance, NodePath.Join(path.AsSpan(0, i)));
        Insert(instance, at, value);
        connection.Run("INSERT INTO changes (instance, path, device) VALUES ($1, $2, $3)", instance, at, device);
    }

    private void Insert(string instance, string path, object? value)
    {
        var (kind, stored) = value switch
        {
            null => (' ', null),
            string text => ('t', text),
            bool flag => ('b', flag ? 1L : 0L),
            long number => ('i', number),
            double number => ('d', (object)number),
            IReadOnlyList<object?> => (ListMark, ""),
            _ => (' ', null),
        };
        if (kind != ' ')
            connection.Run("INSERT INTO nodes VALUES ($1, $2, $3, $4)", instance, path, kind.ToString(), stored!);
        foreach (var (key, child) in Tree.Children(value))
            Insert(instance, path.Length == 0 ? key : $"{path}/{key}", child);
    }

    private static object ValueOf(char kind, SqliteDataReader reader) => kind switch
    {
        't' => reader.GetString(2),
        'b' => reader.GetInt64(2) != 0,
        'i' => reader.GetInt64(2),
        _ => reader.GetDouble(2),
    };

    private static void Put(SortedDictionary<string, object> root, string path, object value)
    {
        var names = path.Split('/');
        var map = root;
        foreach (var name in names.AsSpan(0, names.Length - 1))
        {
            if (map.GetValueOrDefault(name) is not SortedDictionary<string, object> inner)
                map[name] = inner = new(Tree.KeyOrder);
            map = inner;
        }

        map[names[^1]] = value;
    }

    private static object WithLists(SortedDictionary<string, object> map, string path, HashSet<string> lists)
    {
        if (lists.Count == 0)
            return map;
        foreach (var (key, value) in map.ToList())
            if (value is SortedDictionary<string, object> inner)
                map[key] = WithLists(inner, path.Length == 0 ? key : $"{path}/{key}", lists);
        return lists.Contains(path) ? Tree.AsList(map) ?? (object)map : map;
    }
}
