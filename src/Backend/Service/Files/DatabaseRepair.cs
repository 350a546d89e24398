using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>Repairs a damaged database file: creates a new one with the accounts and nodes that can still be read, and
/// takes the others from the last backup and the commit log.</summary>
internal static class DatabaseRepair
{
    /// <summary>Replaces a damaged file, and returns the new path of the damaged one.</summary>
    public static string ReplaceDamaged(string path)
    {
        var draft = DraftOf(path);
        foreach (var part in SqliteStore.FileSuffixes)
            FileRetry.Delete(draft + part);
        using (SqliteStore repaired = new(draft))
        using (var damaged = DamagedFiles.TryOpen(path))
        using (var backup = DamagedFiles.TryOpen(DailyBackup.PathOf(path)))
        {
            repaired.Write(() => Salvage(repaired, damaged, backup));
            // The backup is replaced by a copy of this file, and needs its format, too.
            repaired.SaveSchemaHash();
            try
            {
                // Copies the log into the file. Fails if another process still uses it.
                damaged?.Execute("PRAGMA journal_mode = DELETE");
            }
            catch (SqliteException error) when (SqliteStore.IsDamage(error))
            {
                // The log is moved aside with the file.
            }
        }

        DailyBackup.Replace(path, draft);
        var damagedPath = DamagedFiles.MoveAside(path);
        FinishInterrupted(path);
        Log.Error($"[Cloud] \"{path}\" was damaged and is now \"{damagedPath}\".");
        return damagedPath;
    }

    /// <summary>Completes a repair that was interrupted between moving the damaged file and renaming the new
    /// one.</summary>
    public static void FinishInterrupted(string path)
    {
        if (!File.Exists(path) && File.Exists(DraftOf(path)))
            FileRetry.Move(DraftOf(path), path);
    }

    /// <summary>Removes deleted accounts from a backup.</summary>
    /// <param name="deleted">The digests of the deleted uids.</param>
    public static void EraseDeleted(string path, IEnumerable<string> deleted)
    {
        using SqliteStore backup = new(path);
        backup.Execute("PRAGMA secure_delete = ON");
        backup.Write(() =>
        {
            foreach (var digest in deleted)
                backup.Execute("INSERT INTO deleted VALUES ($1) ON CONFLICT DO NOTHING", digest);
            // Creates the table if the backup has none.
            _ = new CommitLog(backup);
            // Keep the last commit, so that the numbers continue.
            backup.Execute("DELETE FROM commits WHERE number < (SELECT MAX(number) FROM commits)");
            backup.Execute("UPDATE commits SET writes = '{}'");
            return EraseDeleted(backup);
        });
    }

    private static string DraftOf(string path) => path + ".new";

    private static bool Salvage(SqliteStore repaired, SqliteStore? damaged, SqliteStore? backup)
    {
        // The constructors create the tables.
        _ = new AccountStore(repaired, static _ => { });
        _ = new CodeStore(repaired, TimeProvider.System);
        _ = new MailboxStore(repaired);
        NodeStore nodes = new(repaired);
        // The backup is only read if rows of the damaged table may be missing.
        foreach (var table in new[] { "accounts", "deleted", "mailboxes", "codes" })
            _ = DamagedFiles.CopyRows(damaged, repaired, table) || DamagedFiles.CopyRows(backup, repaired, table);
        var isComplete = DamagedFiles.CopyRows(damaged, repaired, "maps");
        // A damaged page may be readable, but with rows that aren't valid.
        var invalidMaps = DeleteInvalidMaps(repaired);
        if (!isComplete || invalidMaps.Count > 0)
        {
            // Other maps that only the backup has were removed since. Their paths could be damaged, too, unless the
            // backup knows all of the invalid ones.
            var isOnlyInvalid = isComplete && invalidMaps.All(map => HasMap(backup, map));
            DamagedFiles.CopyRows(backup, repaired, "maps", isOnlyInvalid
                ? row => invalidMaps.Contains(MapRow.MapPathOf((string)row[0])) : null);
            DeleteInvalidMaps(repaired);
            new MapMerger(repaired, nodes.Table).RemoveOverlaps();
            Replay(repaired, damaged, backup, nodes);
        }

        return EraseDeleted(repaired);
    }

    /// <summary>Deletes rows without a path, which belong to other tables, and those whose value is no JSON object.
    /// Returns the paths of their maps.</summary>
    private static HashSet<string> DeleteInvalidMaps(SqliteStore repaired) => [.. repaired.Query("""
        DELETE FROM maps WHERE path IS NULL
            OR CASE json_valid(value) WHEN 1 THEN json_type(value) <> 'object' ELSE 1 END
        RETURNING coalesce(path, '')
        """, static row => MapRow.MapPathOf(row.GetString(0)))];

    private static bool HasMap(SqliteStore? backup, string map)
    {
        try
        {
            return backup?.QueryValue("SELECT 1 FROM maps WHERE path = $1", map) is not null;
        }
        catch (SqliteException error) when (DamagedFiles.IsUnreadable(error))
        {
            return false;
        }
    }

    /// <summary>Removes accounts that were deleted after a backup was made.</summary>
    private static bool EraseDeleted(SqliteStore file)
    {
        AccountStore accounts = new(file, static _ => { });
        NodeStore nodes = new(file);
        var trees = new[] { NodeNames.DefaultTree, NodeNames.WorkflowTree }
            .Select(name => (Name: name, Access: new AccessRules(nodes, name))).ToList();
        foreach (var uid in file.Query("SELECT uid FROM accounts", static row => row.GetString(0)))
        {
            if (!accounts.WasDeleted(uid))
                continue;
            foreach (var (tree, access) in trees)
            {
                foreach (var node in access.FindOwnedNodes(uid).ToList())
                    nodes.Write(tree, new(node, null));
            }

            new CodeStore(file, TimeProvider.System).DeleteAll(uid);
            new MailboxStore(file).DeleteAll(uid);
            accounts.Remove(uid);
        }

        return true;
    }

    /// <summary>Repeats all commits since the backup from the commit log. If one of them can't be read, none is
    /// applied: a part of them could overwrite newer values.</summary>
    private static void Replay(SqliteStore repaired, SqliteStore? damaged, SqliteStore? backup, NodeStore nodes)
    {
        if (damaged is null)
            return;
        try
        {
            repaired.WriteInSavepoint(() =>
            {
                var lastInBackup = backup is null ? 0 : new CommitLog(backup).NewestNumber;
                new CommitLog(damaged, lastInBackup).ProcessNew(
                    (tree, writes, _) =>
                    {
                        if (tree is NodeNames.DefaultTree or NodeNames.WorkflowTree)
                        {
                            foreach (var write in writes)
                                nodes.Write(tree, write);
                        }
                    },
                    onMissed: static () => throw new FormatException("It begins after the last backup."));
                return true;
            });
        }
        catch (Exception error) when (error is SqliteException or InvalidOperationException or FormatException
            or CloudException)
        {
            // A damaged log can contain anything.
            Log.Warning($"[Cloud] Changes since the last backup may be lost: {error.Message}");
        }
    }
}
