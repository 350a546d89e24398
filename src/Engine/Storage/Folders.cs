namespace Engine;

/// <summary>Where the files of one installation lie. Two copies that run on different data folders are two
/// devices.</summary>
/// <param name="Data">Kept for ever.</param>
/// <param name="Cache">May be emptied at any time.</param>
/// <param name="Content">Comes with the program, and is only read.</param>
public sealed record Folders(string Data, string Cache, string Content)
{
    /// <summary>Where it lies in the data folder, if it does.</summary>
    public const string CacheName = "Cache";

    public static string Packaged => Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>The places that the system keeps for a program of this name.</summary>
    public static Folders ForUser(string name)
    {
        const Environment.SpecialFolderOption make = Environment.SpecialFolderOption.Create;
        var data = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, make), name);
        return new Folders(data, CacheOf(data, name), Packaged).CreateAll();
    }

    /// <summary>All below one folder, for a device of its own.</summary>
    public static Folders Below(string root) =>
        new Folders(Path.Combine(root, "data"), Path.Combine(root, "cache"), Packaged).CreateAll();

    /// <summary>A random name of this installation, the same at every start.</summary>
    public string DeviceId => DeviceFile.ReadOrCreate(Data, "device-id", static () => Guid.NewGuid().ToString("N"));

    private static string CacheOf(string data, string name)
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        if (OperatingSystem.IsWindows())
            return Path.Combine(data, CacheName);
        if (OperatingSystem.IsMacOS())
            return Path.Combine(home, "Library", "Caches", name);
        // A relative one counts for nobody.
        var caches = Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is ['/', ..] chosen
            ? chosen
            : Path.Combine(home, ".cache");
        return Path.Combine(caches, name);
    }

    /// <summary>Nothing works without the first. Without the second, nothing is kept there.</summary>
    private Folders CreateAll()
    {
        Directory.CreateDirectory(Data);
        try
        {
            Directory.CreateDirectory(Cache);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Host] There is no folder for copies: {error.Message}");
        }

        return this;
    }
}
