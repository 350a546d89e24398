/*
 * Gives each test a temporary folder with a cloud file and opens devices as Cloud objects on it.
 * All devices share the file, while each has a subfolder named after it, so opening a name again
 * continues with its data. Opened clouds are kept in a list until Close or Dispose, which ends
 * them before the folder is deleted.
 */
namespace Backend.Tests;

/// A cloud file in a folder of its own, and devices on it.
public abstract class CloudTest : IDisposable
{
    private readonly List<Cloud> _open = [];

    protected string Folder { get; } = Directory.CreateTempSubdirectory("cloud").FullName;

    protected string CloudFile => Path.Combine(Folder, "cloud.db");

    /// A device on which somebody is signed in.
    protected async Task<Cloud> SignedIn(string device)
    {
        var cloud = Open(device);
        // A device opened again may still have its user, who must not be replaced.
        if (cloud.Accounts.CurrentUser is null)
            await cloud.Accounts.SignInAnonymouslyAsync();
        return cloud;
    }

    protected Cloud Open(string device, TimeProvider? time = null) =>
        Open(Options(device) with { Time = time ?? TimeProvider.System });

    protected CloudOptions Options(string device) =>
        new(CloudFile, Path.Combine(Folder, device)) { ContentFolder = Path.Combine(Folder, "content") };

    protected Cloud Open(CloudOptions options)
    {
        Cloud cloud = new(options);
        _open.Add(cloud);
        return cloud;
    }

    protected void Close(Cloud cloud)
    {
        // Dispose would otherwise end this cloud a second time.
        _open.Remove(cloud);
        cloud.Dispose();
    }

    protected static Task Fails(CloudError code, Task call) => Fails(code, () => call);

    /// <summary>
    /// Accepts derived exceptions too, and compares only the code.
    /// </summary>
    protected static async Task Fails(CloudError code, Func<Task> call) =>
        Assert.Equal(code, (await Assert.ThrowsAnyAsync<CloudException>(call)).Code);

    /// Waits for something that another thread or process will do.
    protected static async Task Until(Func<bool> condition)
    {
        // Checks up to 500 times, 10 ms apart.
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
