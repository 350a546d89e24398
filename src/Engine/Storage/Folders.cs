namespace Engine;

/// Where the files of one installation lie. Two copies that run on different data folders are two devices.
/// <param name="Data">Kept for ever.</param>
/// <param name="Cache">May be emptied at any time.</param>
/// <param name="Content">Comes with the program, and is only read.</param>
public sealed record Folders(string Data, string Cache, string Content)
{
    public static string Packaged => Path.Combine(AppContext.BaseDirectory, "content");

    /// The places that the system keeps for a program of this name.
    public static Folders OfUser(string name)
    {
        var data = Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), name);
        var cache = OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } home
            ? Path.Combine(home, name)
            : OperatingSystem.IsWindows()
                ? Path.Combine(data, "Cache")
                : Path.Combine(
                    Environment.GetFolderPath(Environment.SpecialFolder.UserProfile),
                    OperatingSystem.IsMacOS() ? "Library/Caches" : ".cache", name);
        return new Folders(data, cache, Packaged).Made();
    }

    /// All below one folder, for a device of its own.
    public static Folders Below(string root) =>
        new Folders(Path.Combine(root, "data"), Path.Combine(root, "cache"), Packaged).Made();

    private Folders Made()
    {
        Directory.CreateDirectory(Data);
        Directory.CreateDirectory(Cache);
        return this;
    }
}
