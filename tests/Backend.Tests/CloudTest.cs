namespace Backend.Tests;

/// A cloud file in a folder of its own, and devices on it.
public abstract class CloudTest : IDisposable
{
    private readonly List<Cloud> _open = [];

    protected string Folder { get; } = Directory.CreateTempSubdirectory("cloud").FullName;

    protected string CloudFile => Path.Combine(Folder, "cloud.db");

    protected Cloud Open(string device)
    {
        Cloud cloud = new(new(CloudFile, Path.Combine(Folder, device)));
        _open.Add(cloud);
        return cloud;
    }

    /// Waits for something that another thread or process will do.
    protected static async Task Until(Func<bool> condition)
    {
        for (var i = 0; i < 500 && !condition(); i++)
            await Task.Delay(10);
        Assert.True(condition(), "It did not happen within five seconds.");
    }

    public void Dispose()
    {
        foreach (var cloud in _open)
            cloud.Dispose();
        Directory.Delete(Folder, recursive: true);
    }
}
