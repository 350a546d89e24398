using System.Text;

namespace Backend;

/// <summary>Digests of what lies in a large node, so that years are only read where somebody has written since. The
/// database itself takes them away in the same transaction, whatever program writes.</summary>
internal static class KnownParts
{
    /// <summary>Rows that take longer to read than their digest.</summary>
    private const int Fewest = 20;

    /// <summary>Others wait while they are read once more.</summary>
    private const int Most = 4000;

    /// <summary>Rows that somebody has to read before anything is kept. Most learners never have as many.</summary>
    private const int Worth = 2000;

    /// <summary>Where the database was not on guard until now, somebody may have written since.</summary>
    public static void Begin(CloudStore store) => store.Write(() =>
    {
        store.Run("""
            CREATE TABLE IF NOT EXISTS digests (
                start TEXT PRIMARY KEY, stop TEXT NOT NULL, digest TEXT NOT NULL
            ) WITHOUT ROWID
            """);
        if (store.IsOnGuard)
            return false;
        store.Run("DELETE FROM digests");
        store.Guard();
        return true;
    });

    /// <summary>Those that lie in a node, in order.</summary>
    public static List<NodePart> Of(CloudStore store, string tree, string[] path) => store.Rows(
        "SELECT start, stop, digest FROM digests WHERE start > $1 AND start < $2 AND stop <= $2 ORDER BY start",
        static row => new NodePart(row.GetString(0), row.GetString(1), row.GetString(2)),
        NodeStore.RangeOf(tree, path));

    /// <summary>Those that nobody should have to read again. None if that took no time.</summary>
    public static List<NodePart> WorthKeeping(List<NodePart> read)
    {
        var parts = read.FindAll(static part =>
            part.Rows is >= Fewest and <= Most && NodeParts.IsStart(Encoding.UTF8.GetBytes(part.Start)));
        return parts.Sum(static part => part.Rows) < Worth ? [] : parts;
    }

    /// <summary>As they are now, for somebody may have written since they were read.</summary>
    public static void Keep(CloudStore store, NodePart read) => store.Write(() =>
    {
        // Of somebody who has left, nothing stays.
        if (NodeParts.Read(store, read.Start, read.Stop, Most) is not { Rows: >= Fewest } part)
            return 0;
        // No two of them have anything in common.
        store.Run(
            """
            DELETE FROM digests WHERE start < $2 AND stop > $1 AND start >=
                COALESCE((SELECT MAX(start) FROM digests WHERE start <= $1), $1)
            """,
            part.Start, part.Stop);
        return store.Run("INSERT INTO digests VALUES ($1, $2, $3)", part.Start, part.Stop, part.Digest);
    });

    /// <summary>In a transaction. For so many rows, to look for the part of each would take as long again.</summary>
    public static void Forget(CloudFile file, Action change)
    {
        file.EndGuard();
        file.Run("DELETE FROM digests");
        change();
        file.Guard();
    }

    public static List<NodePart> All(CloudStore store) => store.Rows(
        "SELECT start, stop, digest FROM digests",
        static row => new NodePart(row.GetString(0), row.GetString(1), row.GetString(2)));

    /// <summary>Forgets one that is wrong: a folder that was copied while somebody wrote may hold old rows beside a new
    /// digest.</summary>
    public static void Check(CloudStore store, NodePart part)
    {
        if (NodeParts.Read(store, part.Start, part.Stop, Most)?.Digest != part.Digest
            && store.Run("DELETE FROM digests WHERE start = $1 AND digest = $2", part.Start, part.Digest) > 0)
            Log.Warning("[Cloud] Some of what this device keeps is not what it was. The next start reads it anew.");
    }
}
