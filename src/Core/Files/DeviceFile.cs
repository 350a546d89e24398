namespace Orvo.Core;

/// <summary>Small files of this device that only its user can read. They are replaced as a whole, so that none is ever
/// half-written.</summary>
public static class DeviceFile
{
    private static readonly Lock CreateLock = new();

    public static string? Read(string folder, string name)
    {
        var path = Path.Combine(folder, name);
        return File.Exists(path) ? FileRetry.ReadAllText(path) : null;
    }

    public static void Write(string folder, string name, string text)
    {
        var path = Path.Combine(folder, name);
        var draftPath = path + ".new";
        FileRetry.Delete(draftPath);
        using (var file = Open(draftPath, FileMode.CreateNew, FileShare.Read))
        {
            using (StreamWriter writer = new(file, leaveOpen: true))
                writer.Write(text);
            // Otherwise the file could be empty after a power cut.
            file.Flush(flushToDisk: true);
        }

        FileRetry.Move(draftPath, path, overwrite: true);
    }

    /// <summary>Opens a file for writing. A new one can only be read by its user, since other users could
    /// otherwise lock it.</summary>
    public static FileStream Open(string path, FileMode mode, FileShare share)
    {
        FileStreamOptions options = new() { Mode = mode, Access = FileAccess.Write, Share = share };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new(path, options);
    }

    /// <summary>Reads a file, or creates it if it is missing or <paramref name="isValid"/> rejects its text. Concurrent
    /// callers get the same text.</summary>
    public static string ReadOrCreate(
        string folder, string name, Func<string> create, Predicate<string>? isValid = null)
    {
        lock (CreateLock)
        {
            if (Read(folder, name) is { Length: > 0 } existing && isValid?.Invoke(existing) != false)
                return existing;
            var created = create();
            Write(folder, name, created);
            return created;
        }
    }
}
