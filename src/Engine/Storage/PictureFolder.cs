namespace Engine;

/// <summary>Saves pictures in the user's own folders.</summary>
internal static class PictureFolder
{
    /// <summary>Saves a PNG file in an album, which is a folder below one of the system's folders. Returns its path;
    /// null if that failed.</summary>
    public static string? Save(Environment.SpecialFolder pictures, string album, string name, byte[] png) =>
        Environment.GetFolderPath(pictures, Environment.SpecialFolderOption.DoNotVerify) is { Length: > 0 } folder
            ? Save(folder, album, name, png) : null;

    public static string? Save(string pictures, string album, string name, byte[] png)
    {
        try
        {
            var file = SafePath.GetPathBelow(pictures, Path.Combine(album, name));
            Directory.CreateDirectory(Path.Combine(pictures, album));
            WriteWhole(file, png);
            return file;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Warning($"[Host] The picture can't be saved: {error.Message}");
            return null;
        }
    }

    /// <summary>Writes a file as a whole. If the disk is full, an earlier file stays as it was.</summary>
    private static void WriteWhole(string file, byte[] png)
    {
        var draft = file + ".new";
        try
        {
            File.WriteAllBytes(draft, png);
            FileRetry.Move(draft, file, overwrite: true);
        }
        finally
        {
            FileRetry.Delete(draft);
        }
    }
}
