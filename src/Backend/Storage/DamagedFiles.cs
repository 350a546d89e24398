using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Backend;

/// <summary>Moves damaged database files aside, and copies what can still be read in them.</summary>
internal static class DamagedFiles
{
    /// <summary>Comes after the name of a damaged file that was moved aside, before its number.</summary>
    private const string DamagedSuffix = ".damaged-";

    /// <summary>The same for a file that an earlier version of the program has written.</summary>
    private const string OutdatedSuffix = ".outdated-";

    /// <summary>Renames a file that can't be used, and returns its new path.</summary>
    /// <param name="path">The file.</param>
    /// <param name="isOutdated">Whether it isn't damaged, but has an earlier format.</param>
    public static string MoveAside(string path, bool isOutdated = false)
    {
        var newPath = Enumerable.Range(1, int.MaxValue)
            .Select(n => path + (isOutdated ? OutdatedSuffix : DamagedSuffix) + n)
            .First(static p => !SqliteStore.FileSuffixes.Any(part => File.Exists(p + part)));
        foreach (var part in SqliteStore.FileSuffixes)
        {
            if (File.Exists(path + part))
                FileRetry.Move(path + part, newPath + part);
        }

        return newPath;
    }

    /// <summary>Deletes the files that were moved aside, since they still have the data of a learner who deletes theirs.
    /// The repaired file has all that could be read in a damaged one.</summary>
    public static void DeleteAll(string path)
    {
        var fullPath = Path.GetFullPath(path);
        try
        {
            foreach (var file in new[] { DamagedSuffix, OutdatedSuffix }.SelectMany(suffix => Directory.GetFiles(
                Path.GetDirectoryName(fullPath)!, Path.GetFileName(fullPath) + suffix + "*")))
            {
                FileRetry.Delete(file);
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning("[Cloud] Deleted data may still be in an old file: " + error.Message);
        }
    }

    /// <summary>Opens what is left of a damaged file. Returns null if there is none, or nothing can be read.</summary>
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

    /// <summary>Whether an error means that a table is damaged or missing, as in an older backup.</summary>
    public static bool IsUnreadable(SqliteException error) =>
        SqliteStore.IsDamage(error) || error.SqliteErrorCode == raw.SQLITE_ERROR;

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
}
