/*
 * Gives each test a temporary folder and opens clouds in it that share one place. The first use of
 * Place calls Prepare, which a subclass can override to run the same tests against another
 * location. Both Open methods end in the one that records the cloud in _open, and Close and
 * Dispose rely on that list.
 */
namespace Backend.Tests;

/// <summary>Several devices with a cloud in a temporary folder. Tests that need no more than that also run with
/// servers.</summary>
public abstract class DevicesTest : IDisposable
{
    private readonly List<Cloud> _open = [];
    private TestCloudLocation? _place;

    /// <summary>
    /// Runs once before the first instance of a subclass exists, so the value holds before these
    /// tests create a cloud.
    /// </summary>
    static DevicesTest() => Secrets.Iterations = 1000;

    protected string Folder { get; } = Directory.CreateTempSubdirectory("cloud").FullName;

    protected string CloudFile => Path.Combine(Folder, "cloud.db");

    /// <summary>
    /// Made on first use and not in the constructor, so Prepare finds Folder already set.
    /// </summary>
    protected TestCloudLocation Place => _place ??= Prepare();

    /// <summary>Opens a device and signs in a user.</summary>
    protected async Task<Cloud> SignedIn(string device)
    {
        var cloud = Open(device);
        // On a busy machine, connecting may take several attempts.
        for (var tries = 1; cloud.Accounts.CurrentUser is null; tries++)
        {
            // Failures 1 to 99 are followed by a pause of 100 ms; the hundredth isn't caught, so a
            // lasting network error reaches the test after some ten seconds.
            try
            {
                await cloud.Accounts.SignInAnonymouslyAsync();
            }
            catch (CloudException error) when (error.Code is CloudError.Network && tries < 100)
            {
                await Task.Delay(100);
            }
        }

        return cloud;
    }

    protected Cloud Open(string device, TimeProvider? time = null) =>
        Open(Options(device) with { Time = time ?? TimeProvider.System });

    protected CloudOptions Options(string device) =>
        new(Place.Address, Path.Combine(Folder, device))
        {
            ContentFolder = Path.Combine(Folder, "content"), OperatorKey = Place.OperatorKey,
        };

    protected virtual TestCloudLocation Prepare() => new SharedFile(Folder);

    protected Cloud Open(CloudOptions options)
    {
        // The place is shared, so the device opened last decides the time for all.
        Place.Time = options.Time;
        Cloud cloud = new(options);
        _open.Add(cloud);
        return cloud;
    }

    protected void Close(Cloud cloud)
    {
        _open.Remove(cloud);
        cloud.Dispose();
        if (_open.Count == 0)
            Place.Rest();
    }

    protected static Task Fails(CloudError code, Task call) => Fails(code, () => call);

    protected static async Task Fails(CloudError code, Func<Task> call) =>
        Assert.Equal(code, (await Assert.ThrowsAnyAsync<CloudException>(call)).Code);

    /// <summary>Copies a folder that isn't in use.</summary>
    protected void Copy(string from, string to)
    {
        from = Path.Combine(Folder, from);
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(Folder, to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            // Throws if the file exists, so the target must not hold files of the same names.
            File.Copy(file, copy);
        }
    }

    /// <summary>Overwrites the first page of a table.</summary>
    protected static void Damage(string path, string table)
    {
        long page, size;
        using (Backend.SqliteStore file = new(path))
        {
            page = file.QueryNumber("SELECT rootpage FROM sqlite_master WHERE name = $1", table);
            size = file.QueryNumber("PRAGMA page_size");
        }

        using var raw = File.OpenWrite(path);
        // SQLite numbers pages from 1: page 3 of 4096 bytes starts at byte 8192. OpenWrite doesn't
        // truncate, so all other pages stay as they are.
        raw.Position = (page - 1) * size;
        raw.Write(Enumerable.Repeat((byte)0x5A, (int)size).ToArray());
    }

    /// <summary>Returns all files that contain a text.</summary>
    protected IEnumerable<string> FindTraces(string text, string subfolder = "") =>
        Directory.GetFiles(Path.Combine(Folder, subfolder), "*", SearchOption.AllDirectories)
            .Where(file =>
            {
                // Devices may have the file open.
                using StreamReader reader = new(file, new FileStreamOptions { Share = FileShare.ReadWrite });
                return reader.ReadToEnd().Contains(text);
            });

    /// <summary>Waits for another thread or process.</summary>
    protected static async Task Until(Func<bool> condition)
    {
        // 3000 checks 10 ms apart make 30 seconds. A condition that already holds costs no delay.
        for (var i = 0; !condition(); i++)
        {
            Assert.True(i < 3000, "It did not happen within half a minute.");
            await Task.Delay(10);
        }
    }

    public void Dispose()
    {
        // The clouds go before the place they use, and the folder goes last, because open files
        // can prevent its deletion.
        foreach (var cloud in _open)
            cloud.Dispose();
        _place?.Dispose();
        Directory.Delete(Folder, recursive: true);
    }
}
