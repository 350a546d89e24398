/*
 * Tests that a device's cached profile equals the server's value after writes from two devices,
 * and after either side falls back to an older copy of its folder. The test fills the cache of
 * home, copies both folders, then runs seven scenarios twice and compares after each one. Devices
 * are closed before a folder is copied or replaced, because the server stops with its last device
 * and its files are then at rest. The Postgres variant runs the same scenarios against a database.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

/// <summary>Whatever happens to a device or its server, a sync starts with exactly the server's data.</summary>
public class ProfileCacheTests : DevicesTest
{
    private const int Values = 12_000;
    private static readonly EmailCredential Noa = new("noa@example.org", "four strings");

    private readonly Random _random = new(48);

    private protected RunningServer Server => (RunningServer)Place;

    [Fact]
    public async Task TheCacheMatchesTheServerAfterRestores()
    {
        var home = Open("home");
        await home.Accounts.CreateUserAsync(Noa);
        await Profile(home).SetValueAsync(
            Enumerable.Range(0, Values).ToDictionary(static i => $"event{i:00000}", static i => (object?)Played(i)));
        await Profile(home).GetCachedValueAsync();
        Close(home);
        var school = Open("school");
        await school.Accounts.SignInAsync(Noa);
        Close(school);

        await AssertCacheMatchesServer();
        // AssertCacheMatchesServer has just closed home, so this copy holds a cache that agrees
        // with the server copy taken next.
        Copy("home", "home.copy");
        BackUp();
        for (var i = 0; i < 14; i++)
        {
            // With i from 0 to 13, the second pass over the scenarios starts from what the first
            // one left; for example, i = 7 repeats case 0.
            await RunScenario(i % 7);
            await AssertCacheMatchesServer();
        }
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Path.Combine(Folder, "server"));

    /// <summary>Opens the database while no server runs.</summary>
    private protected virtual CloudStore OpenStore() =>
        new Backend.SqliteStore(Path.Combine(Folder, "server", "cloud.db"));

    private protected virtual void BackUp() => Copy("server", "server.copy");

    private protected virtual void Restore() => Replace("server");

    private static Dictionary<string, object?> Played(int n) => new() { ["n"] = n };

    private static DatabaseReference Profile(Cloud cloud) =>
        cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}/apps/tirro");

    private void Replace(string folder)
    {
        Directory.Delete(Path.Combine(Folder, folder), recursive: true);
        Copy(folder + ".copy", folder);
    }

    private async Task RunScenario(int what)
    {
        switch (what)
        {
            case 0:
                await Practise("school");
                break;
            case 1:
                await Practise("home");
                break;
            case 2:
                await Practise("home", isOffline: true);
                break;
            case 3:
                await Practise("school");
                Replace("home");
                break;
            case 4:
                // The cache now knows writes that the restored server has lost, so it must give
                // them up.
                await Practise("home");
                Restore();
                break;
            case 5:
                Restore();
                Replace("home");
                await Practise("school");
                break;
            case 6:
                var home = Open("home");
                await Profile(home).GetCachedValueAsync();
                await Practise("school");
                await Profile(home).RefreshAsync();
                Close(home);
                break;
        }
    }

    private async Task Practise(string device, bool isOffline = false)
    {
        var cloud = Open(device);
        await Profile(cloud).GetCachedValueAsync();
        cloud.SimulatesOffline = isOffline;
        // The number runs from 0 to 12,999: below 12,000 it overwrites an existing event, from
        // there on it adds a new child.
        var written = Task.WhenAll(Enumerable.Range(0, 5).Select(_ =>
            Profile(cloud).Child($"event{_random.Next(Values + 1000):00000}").SetValueAsync(Played(_random.Next()))));
        // Offline writes get no answer, so awaiting them would hang; they stay waiting on the
        // device.
        if (!isOffline)
            await written;
        Close(cloud);
    }

    private async Task AssertCacheMatchesServer()
    {
        var home = Open("home");
        var begun = await Profile(home).GetCachedValueAsync();
        var there = await Profile(home).GetValueAsync();
        Assert.Equal(there.GetRawJsonValue(), begun.GetRawJsonValue());
        Close(home);
    }
}

public sealed class ProfileCacheOnPostgres : ProfileCacheTests
{
    private readonly string _database = Postgres.Database();

    protected override TestCloudLocation Prepare() =>
        new RunningServer(Path.Combine(Folder, "server"), "--Cloud:Postgres", _database);

    private protected override CloudStore OpenStore() => new PostgresStore(_database);

    /// <summary>
    /// No copy is made and Restore does nothing, so in cases 4 and 5 the database keeps its newer
    /// data.
    /// </summary>
    private protected override void BackUp()
    {
    }

    private protected override void Restore()
    {
    }
}
