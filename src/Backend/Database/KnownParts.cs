using System.Text;

namespace Backend;

/// <summary>Digests of what lies in a large node, so that years are only read where somebody has written since. The
/// database itself takes them away in the same transaction, whatever program writes.</summary>
internal static class KnownParts
{
    /// <summary>Rows that take longer to read than their digest.</summary>
    private const int Fewest = 100;

    /// <summary>Others wait while they are read once more.</summary>
    private const int Most = 16_000;

    /// <summary>Rows that somebody has to read before anything is kept. Most learners never have as many.</summary>
    private const int Worth = 10_000;

    /// <summary>Where the database was not on guard until now, somebody may have written since.</summary>
    public static void Begin(CloudStore store) => store.Write(() =>
    {
        store.Run("""
            CREATE TABLE IF NOT EXISTS parts (
                instance TEXT NOT NULL, start TEXT NOT NULL, stop TEXT NOT NULL, digest TEXT NOT NULL,
                PRIMARY KEY (instance, start)
            ) WITHOUT ROWID
            """);
        if (store.IsOnGuard)
            return false;
        store.Run("DELETE FROM parts");
        store.Guard();
        return true;
    });

    /// <summary>Those that lie in a node, in order. None begins with the node itself, beside which others may lie whose
    /// names begin alike.</summary>
    public static List<NodePart> Of(CloudStore store, string instance, string[] path) =>
        NodePath.Join(path) is var at ? store.Rows(
            """
            SELECT start, stop, digest FROM parts WHERE instance = $1 AND start > $2 AND start < $3 AND stop <= $3
            ORDER BY start
            """,
            static row => new NodePart(row.GetString(0), row.GetString(1), row.GetString(2)),
            instance, NodeStore.Inner(at), NodeStore.End(at)) : [];

    /// <summary>Those that nobody should have to read again. None if that took no time.</summary>
    public static List<NodePart> WorthKeeping(List<NodePart> read)
    {
        var parts = read.FindAll(static part =>
            part.Rows is >= Fewest and <= Most && NodeParts.IsStart(Encoding.UTF8.GetBytes(part.Start)));
        return parts.Sum(static part => part.Rows) < Worth ? [] : parts;
    }

    /// <summary>As they are now, for somebody may have written since they were read.</summary>
    public static void Keep(CloudStore store, string instance, NodePart read) => store.Write(() =>
    {
        // Of somebody who has left, nothing stays.
        if (NodeParts.Read(store, instance, read.Start, read.Stop, Most) is not { Rows: >= Fewest } part)
            return 0;
        // No two of them have anything in common.
        store.Run(
            """
            DELETE FROM parts WHERE instance = $1 AND start < $3 AND stop > $2 AND start >=
                COALESCE((SELECT MAX(start) FROM parts WHERE instance = $1 AND start <= $2), $2)
            """,
            instance, part.Start, part.Stop);
        return store.Run(
            "INSERT INTO parts VALUES ($1, $2, $3, $4)", instance, part.Start, part.Stop, part.Digest);
    });

    /// <summary>In a transaction. For so many rows, to look for the part of each would take as long again.</summary>
    public static void Forget(CloudFile file, Action change)
    {
        file.EndGuard();
        file.Run("DELETE FROM parts");
        change();
        file.Guard();
    }

    public static List<(string Instance, NodePart Part)> All(CloudStore store) => store.Rows(
        "SELECT instance, start, stop, digest FROM parts",
        static row => (row.GetString(0), new NodePart(row.GetString(1), row.GetString(2), row.GetString(3))));

    /// <summary>Forgets one that is wrong: a folder that was copied while somebody wrote may hold old rows beside a new
    /// digest.</summary>
    public static void Check(CloudStore store, (string Instance, NodePart Part) known)
    {
        var (instance, part) = known;
        if (NodeParts.Read(store, instance, part.Start, part.Stop, Most)?.Digest != part.Digest && store.Run(
            "DELETE FROM parts WHERE instance = $1 AND start = $2 AND digest = $3",
            instance, part.Start, part.Digest) > 0)
            Log.Warning("[Cloud] Some of what this device keeps is not what it was. The next start reads it anew.");
    }
}
