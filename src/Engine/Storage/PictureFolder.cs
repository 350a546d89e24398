namespace Engine;

/// <summary>Pictures that the user keeps.</summary>
internal static class PictureFolder
{
    /// <summary>The system may name a folder that isn't there yet.</summary>
    public static string? Save(Environment.SpecialFolder pictures, string album, string name, byte[] png) =>
        Environment.GetFolderPath(pictures, Environment.SpecialFolderOption.DoNotVerify) is { Length: > 0 } folder
            ? Save(folder, album, name, png) : null;

    public static string? Save(string pictures, string album, string name, byte[] png)
    {
        try
        {
            var file = SafePath.Below(pictures, Path.Combine(album, name));
            Directory.CreateDirectory(Path.Combine(pictures, album));
            Replace(file, png);
            return file;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Warning($"[Host] The picture can't be saved: {error.Message}");
            return null;
        }
    }

    /// <summary>On a full disk the picture that was there before stays, and no half of a new one.</summary>
    private static void Replace(string file, byte[] png)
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
