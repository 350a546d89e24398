namespace Engine;

/// <summary>The folders of an installation. Two copies with different data folders count as two devices.</summary>
/// <param name="Data">Files that are kept.</param>
/// <param name="Cache">Files that can be deleted at any time.</param>
/// <param name="Content">Files that are packaged with the program, and never changed.</param>
public sealed record Folders(string Data, string Cache, string Content)
{
    /// <summary>The name of the cache if it is in the data folder.</summary>
    public const string CacheName = "Cache";

    /// <summary>The content folder beside the program.</summary>
    public static string Packaged => Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Returns the user's standard folders for a program of this name, and creates them if
    /// necessary.</summary>
    public static Folders ForUser(string name)
    {
        var applications = Environment.GetFolderPath(
            Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
        var data = Path.Combine(applications, name);
        return new Folders(data, FindCacheFolder(data, name), Packaged).CreateAll();
    }

    /// <summary>Creates folders below this one, for a copy of the program that counts as a device of its own.</summary>
    public static Folders CreateBelow(string root) =>
        new Folders(Path.Combine(root, "data"), Path.Combine(root, "cache"), Packaged).CreateAll();

    /// <summary>The random id of this installation, which is the same at every start.</summary>
    public string DeviceId => DeviceFile.ReadOrCreate(Data, "device-id", static () => Guid.NewGuid().ToString("N"));

    private static string FindCacheFolder(string data, string name)
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        if (OperatingSystem.IsWindows())
            return Path.Combine(data, CacheName);
        if (OperatingSystem.IsMacOS())
            return Path.Combine(home, "Library", "Caches", name);
        // The standard for this variable says that relative paths have to be ignored.
        var caches = Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is ['/', ..] path
            ? path
            : Path.Combine(home, ".cache");
        return Path.Combine(caches, name);
    }

    /// <summary>Creates the folders. The data folder is required, the cache isn't.</summary>
    private Folders CreateAll()
    {
        Directory.CreateDirectory(Data);
        try
        {
            Directory.CreateDirectory(Cache);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] The cache folder {Cache} can't be created: {error.Message}");
        }

        return this;
    }
}
