using System.Buffers.Binary;
using Microsoft.Data.Sqlite;

namespace Backend;

/// <summary>Opens the cloud's SQLite file, which several processes may do at once.</summary>
internal static class CloudFile
{
    private const int MaxLockMilliseconds = 30_000;

    /// <summary>The position in a SQLite file of the number that identifies its format.</summary>
    private const int FormatOffset = 68;

    /// <summary>Whether an earlier version of the program has written the file, whose format this one can't
    /// read.</summary>
    public static bool IsOutdated(string path) => SqliteStore.IsOutdated(ReadFormat(path));

    /// <summary>Sets an outdated file aside, and deletes its backup. Returns its new path; null if the file isn't
    /// outdated.</summary>
    public static string? MoveOutdatedAside(string path)
    {
        // Keep other processes from moving the new file, too.
        using var fileLock = AcquireLock(path);
        if (!IsOutdated(path))
            return null;
        FileRetry.Delete(DailyBackup.PathOf(path));
        return DamagedFiles.MoveAside(path, isOutdated: true);
    }

    /// <summary>Opens the file. If it is damaged, moves it aside and opens a repaired one.</summary>
    /// <param name="damaged">The new path of the damaged file; null if the file was intact.</param>
    public static SqliteStore Open(string path, out string? damaged)
    {
        // Keep other processes from repairing the file at the same moment.
        using var fileLock = AcquireLock(path);
        DatabaseRepair.FinishInterrupted(path);
        damaged = null;
        SqliteStore? file = null;
        try
        {
            file = new(path);
            if (file.IsIntact && !(file.IsEmpty && File.Exists(DailyBackup.PathOf(path))))
                return file;
        }
        catch (SqliteException error) when (SqliteStore.IsDamage(error))
        {
            // The file can't be read at all.
        }

        // Windows doesn't move an open file.
        file?.Dispose();
        damaged = DatabaseRepair.ReplaceDamaged(path);
        return new(path);
    }

    /// <summary>Waits for the lock between processes that is needed to open, copy or replace the file. Disposing the
    /// result releases it, and so does the system if the process crashes.</summary>
    public static FileStream AcquireLock(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        var lockPath = path + ".lock";
        for (var waited = 0; ; waited += 10)
        {
            try
            {
                return DeviceFile.Open(lockPath, FileMode.OpenOrCreate, FileShare.None);
            }
            catch (IOException) when (File.Exists(lockPath) && waited < MaxLockMilliseconds)
            {
                Thread.Sleep(10);
            }
        }
    }

    private static int ReadFormat(string path)
    {
        if (!File.Exists(path))
            return 0;
        using var file = File.Open(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        Span<byte> format = stackalloc byte[sizeof(int)];
        file.Position = FormatOffset;
        return file.ReadAtLeast(format, format.Length, throwOnEndOfStream: false) == format.Length
            ? BinaryPrimitives.ReadInt32BigEndian(format) : 0;
    }
}
