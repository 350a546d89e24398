using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>Repairs a damaged database file: creates a new one with the accounts and nodes that can still be read, and
/// takes the others from the last backup and the commit log.</summary>
internal static class DatabaseRepair
{
    /// <summary>Comes after the name of a damaged file that was moved aside, before its number.</summary>
    private const string DamagedSuffix = ".damaged-";

    /// <summary>Replaces a damaged file, and returns the new path of the damaged one.</summary>
    public static string ReplaceDamaged(string path)
    {
        var draft = DraftOf(path);
        foreach (var part in SqliteStore.FileSuffixes)
            FileRetry.Delete(draft + part);
        using (SqliteStore repaired = new(draft))
        using (var damaged = TryOpen(path))
        using (var backup = TryOpen(DailyBackup.PathOf(path)))
        {
            repaired.Write(() => Salvage(repaired, damaged, backup));
            // Copies the log into the file. Fails if another process still uses it.
            damaged?.Execute("PRAGMA journal_mode = DELETE");
        }

        DailyBackup.Replace(path, draft);
        var damagedPath = MoveAside(path);
        FinishInterrupted(path);
        Log.Error($"[Cloud] \"{path}\" was damaged and is now \"{damagedPath}\".");
        return damagedPath;
    }

    /// <summary>Renames a damaged file, and returns its new path.</summary>
    public static string MoveAside(string path)
    {
        var damagedPath = Enumerable.Range(1, int.MaxValue).Select(n => path + DamagedSuffix + n)
            .First(p => !File.Exists(p));
        foreach (var part in SqliteStore.FileSuffixes)
        {
            if (File.Exists(path + part))
                FileRetry.Move(path + part, damagedPath + part);
        }

        return damagedPath;
    }

    /// <summary>Deletes the damaged files that earlier repairs have moved aside. The repaired file has all that could
    /// still be read in them.</summary>
    public static void DeleteDamaged(string path)
    {
        var fullPath = Path.GetFullPath(path);
        try
        {
            foreach (var file in Directory.GetFiles(
                Path.GetDirectoryName(fullPath)!, Path.GetFileName(fullPath) + DamagedSuffix + "*"))
            {
                FileRetry.Delete(file);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] Deleted data may still be in a damaged file: " + error.Message);
        }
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

    public static SqliteStore? TryOpen(string path)
    {
        try
        {
            return File.Exists(path) ? new(path, isDamaged: true) : null;
        }
        catch (SqliteException error) when (SqliteStore.IsDamage(error))
        {
            return null;
        }
    }

    private static bool Salvage(SqliteStore repaired, SqliteStore? damaged, SqliteStore? backup)
    {
        // The constructors create the tables.
        _ = new AccountStore(repaired, static _ => { });
        _ = new CodeStore(repaired, TimeProvider.System);
        _ = new MailboxStore(repaired);
        NodeStore nodes = new(repaired);
        // The backup is only read if rows of the damaged table may be missing.
        foreach (var table in new[] { "accounts", "deleted", "mailboxes", "codes" })
            _ = CopyRows(damaged, repaired, table) || CopyRows(backup, repaired, table);
        var isComplete = CopyRows(damaged, repaired, "maps");
        // A damaged page may be readable, but with rows that aren't valid.
        var invalidMaps = DeleteInvalidMaps(repaired);
        if (!isComplete || invalidMaps.Count > 0)
        {
            // Other maps that only the backup has were removed since. Their paths could be damaged, too, unless the
            // backup knows all of the invalid ones.
            var isOnlyInvalid = isComplete && invalidMaps.All(map => HasMap(backup, map));
            CopyRows(backup, repaired, "maps", isOnlyInvalid
                ? row => invalidMaps.Contains(MapRow.MapPathOf((string)row[0])) : null);
            DeleteInvalidMaps(repaired);
            new MapMerger(repaired, nodes.Table).RemoveOverlaps();
            Replay(repaired, damaged, backup, nodes);
        }

        return EraseDeleted(repaired);
    }

    /// <summary>Deletes rows whose value is no JSON object, and returns the paths of their maps.</summary>
    private static HashSet<string> DeleteInvalidMaps(SqliteStore repaired) => [.. repaired.Query("""
        DELETE FROM maps WHERE CASE json_valid(value) WHEN 1 THEN json_type(value) <> 'object' ELSE 1 END
        RETURNING path
        """, static row => MapRow.MapPathOf(row.GetString(0)))];

    private static bool HasMap(SqliteStore? backup, string map)
    {
        try
        {
            return backup?.QueryValue("SELECT 1 FROM maps WHERE path = $1", map) is not null;
        }
        catch (SqliteException error) when (IsUnreadable(error))
        {
            return false;
        }
    }

    /// <summary>Removes accounts that were deleted after a backup was made.</summary>
    private static bool EraseDeleted(SqliteStore file)
    {
        AccountStore accounts = new(file, static _ => { });
        NodeStore nodes = new(file);
        var trees = new[] { CloudCore.DefaultTree, CloudCore.WorkflowTree }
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

    /// <summary>Copies all rows of a table that can be read and don't exist yet. Returns false if some may be
    /// missing.</summary>
    /// <param name="isNeeded">Called with the values of a row, the key first; null if all are needed.</param>
    public static bool CopyRows(
        SqliteStore? from, SqliteStore to, string table, Func<object[], bool>? isNeeded = null)
    {
        var columns = to.Query(
            "SELECT name, pk FROM pragma_table_info($1) ORDER BY pk = 0, pk",
            static row => (Name: row.GetString(0), IsKey: row.GetInt64(1) > 0), table);
        var names = string.Join(", ", columns.Select(static c => c.Name));
        var parameters = string.Join(", ", columns.Select(static (_, i) => $"${i + 1}"));
        var descendingKeys = string.Join(", ", columns.Where(static c => c.IsKey).Select(static c => c.Name + " DESC"));
        if (Read("") || (RepairDefinition(from, to, table) && Read("")))
            return true;
        // Read backwards as well, to reach the rows behind the damage. Not all tables have a "rowid".
        Read(" ORDER BY rowid DESC");
        Read(" ORDER BY " + descendingKeys);
        return false;

        bool Read(string order)
        {
            try
            {
                from?.Query($"SELECT {names} FROM {table}{order}", row =>
                {
                    var values = new object[columns.Count];
                    row.GetValues(values);
                    return isNeeded?.Invoke(values) == false ? 0
                        : to.Execute($"INSERT OR IGNORE INTO {table} ({names}) VALUES ({parameters})", values);
                });
                return from is not null;
            }
            catch (SqliteException error) when (IsUnreadable(error))
            {
                return false;
            }
        }
    }

    /// <summary>Restores a damaged table definition, so that the rows can be read. Returns false if it wasn't
    /// damaged.</summary>
    private static bool RepairDefinition(SqliteStore? from, SqliteStore to, string table)
    {
        try
        {
            if (from?.Execute("UPDATE sqlite_master SET sql = $2 WHERE type = 'table' AND name = $1 AND sql <> $2",
                table,
                to.QueryText("SELECT sql FROM sqlite_master WHERE type = 'table' AND name = $1", table)) is not 1)
            {
                return false;
            }

            from.Execute("PRAGMA writable_schema = RESET");
            from.Execute("PRAGMA writable_schema = ON");
            return true;
        }
        catch (SqliteException error) when (IsUnreadable(error))
        {
            return false;
        }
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
                        if (tree is CloudCore.DefaultTree or CloudCore.WorkflowTree)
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

    /// <summary>Whether an error means that a table is damaged or missing, as in an older backup.</summary>
    private static bool IsUnreadable(SqliteException error) =>
        SqliteStore.IsDamage(error) || error.SqliteErrorCode == raw.SQLITE_ERROR;
}
