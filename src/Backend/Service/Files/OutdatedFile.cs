using System.Buffers.Binary;

namespace Backend;

/// <summary>Sets aside a database file of an earlier version of the program, whose format this one can't
/// read.</summary>
internal static class OutdatedFile
{
    /// <summary>The position in a SQLite file of the number that identifies its format.</summary>
    private const int FormatOffset = 68;

    /// <summary>Moves the file if it is outdated, and deletes its backup. Returns its new path, or null if there is
    /// nothing to move.</summary>
    public static string? MoveAside(string path)
    {
        // Keep other processes from moving the new file, too.
        using var fileLock = SqliteStore.AcquireFileLock(path);
        if (!SqliteStore.IsOutdated(ReadFormat(path)))
            return null;
        FileRetry.Delete(DailyBackup.PathOf(path));
        return DatabaseRepair.MoveAside(path);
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
