/*
 * Checks what becomes of users, writes and finished calls when the folder of a device or of the
 * server is copied, swapped or rolled back. Devices are opened by name from subfolders of Folder,
 * and a test closes a device before its folder is copied or removed. Some tests then open the
 * server's cloud.db directly to see what it has stored.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

/// <summary>Copies the folder of a device or a server, or restores an earlier state.</summary>
public sealed class CopiedDeviceTests : DevicesTest
{
    private static readonly EmailCredential Noa = new("noa@example.org", "four strings");

    private string Server => Path.Combine(Folder, "server");

    [Fact]
    public async Task ADeviceRestoredFromABackupSendsItsNewWrites()
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        Close(cloud);
        Copy("a", "backup");
        // The backup knows nothing of these 40 writes, but the server has done them. If it took
        // the next 40 for repeats of them, the second count would fall short of 40.
        await Write("a", "before", 40);
        Directory.Delete(Path.Combine(Folder, "a"), recursive: true);
        Copy("backup", "a");
        await Write("a", "after", 40);
        Assert.Equal((40, 40), (await Count("a", "before"), await Count("a", "after")));
    }

    [Fact]
    public async Task ACopiedDeviceRepeatsNoCompletedCall()
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        await Write("a", "before", 1);
        Close(cloud);
        Copy("a", "b");
        var (a, b) = (Open("a"), Open("b"));
        await Until(() => a.IsConnected && b.IsConnected);
        // The server runs the call, but the device disconnects before the response arrives.
        using (ManualResetEventSlim isDone = new())
        using (Backend.SqliteStore file = new(Path.Combine(Server, "cloud.db")))
        {
            a.Recorder.LogEvent("song_play");
            // Blocks its thread instead of awaiting, so the device can't handle the response until
            // isDone is set. By then the poll below has seen the record in the server's file.
            var busy = a.Run(null, () => Task.FromResult(isDone.Wait(Timeout.Infinite)));
            a.SimulatesOffline = true;
            await Until(() => file.QueryNumber("SELECT COUNT(*) FROM records") == 1);
            isDone.Set();
            await busy;
        }

        // The copy was opened without a new identity, so these 200 completed calls lie between the
        // device's lost response and its next connection.
        for (var i = 0; i < 200; i++)
            await Own(b, $"b/{i}").SetValueAsync(i);
        a.SimulatesOffline = false;
        await Until(() => a.IsConnected);
        await a.SettleAsync();
        Assert.Single(await a.Recorder.ReadAsync(10));
    }

    [Fact]
    public async Task OfflineWritesSurviveATemporaryChangeOfServer()
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        cloud.SimulatesOffline = true;
        // Not awaited, because the write must still be pending when the device is closed.
        _ = Own(cloud, "stars").SetValueAsync(7);
        Close(cloud);
        Directory.Move(Server, Server + ".right");
        cloud = Open("a");
        await Until(() => cloud.Accounts.CurrentUser is null);
        await cloud.SettleAsync();
        Close(cloud);
        // Directory.Move fails if its target exists, so the folder of the temporary server has to
        // go first.
        Directory.Delete(Server, recursive: true);
        Directory.Move(Server + ".right", Server);
        cloud = Open("a");
        await cloud.SettleAsync();
        Assert.Equal(7L, (await Own(cloud, "stars").GetValueAsync()).Value);
    }

    /// <summary>An account without a password can't be opened again.</summary>
    /// <param name="started">The devices that are started again: copies of the device "a", then itself.</param>
    /// <param name="leaving">The devices on which somebody logs in, in order.</param>
    [Theory]
    [InlineData("a", "a", false)]
    [InlineData("b", "b", true)]
    [InlineData("ba", "a", true)]
    [InlineData("ba", "ab", false)]
    [InlineData("ba", "ba", false)]
    [InlineData("cba", "bc", true)]
    [InlineData("cb", "bc", true)]
    public async Task AGuestsDataStayUntilAllCopiesHaveLeftThem(string started, string leaving, bool isKept)
    {
        await Open("noa").Accounts.CreateUserAsync(Noa);
        var first = await SignedIn("a");
        await Own(first, "stars").SetValueAsync(7);
        var uid = first.Accounts.CurrentUser!.Uid;
        Close(first);
        // Copies are taken from the closed folder of "a", which is why "a" comes last wherever it
        // is started again.
        var devices = started.ToDictionary(static name => name, name => OpenCopy($"{name}"));
        foreach (var device in leaving.Select(name => devices[name]))
        {
            Assert.Equal(uid, device.Accounts.CurrentUser?.Uid);
            await device.Accounts.SignInAsync(Noa);
            await device.SettleAsync();
        }

        using Backend.SqliteStore file = new(Path.Combine(Server, "cloud.db"));
        // The device "a" counts even if it isn't started again: with "cb" and "bc" both copies
        // leave, but "a" has not, so the node stays. With "ba" and "ab" nobody is left, and it is
        // gone.
        Assert.Equal(isKept, new NodeStore(file).Has("default", ["v1", "users", uid, "stars"]));
    }

    [Fact]
    public async Task ALogOutClosesTheAccountOfAFormerGuestOnCopiesToo()
    {
        Close(await SignedIn("a"));
        // The tuple is evaluated from left to right, so the folder is copied before "a" is opened
        // again.
        var (copy, device) = (OpenCopy("b"), Open("a"));
        var uid = (await device.Accounts.LinkAsync(Noa)).Uid;
        await device.Accounts.SignOutAsync();
        Close(copy);
        await Fails(
            CloudError.PermissionDenied, Open("b").Functions.CallAsync("authentication_getToken", [new("uid", uid)]));
    }

    [Fact]
    public async Task ReportsAWriteWithoutPermission()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        await Fails(
            CloudError.PermissionDenied, b.Database.Root.Child(NodePath.Join(Own(a, "x").Path)).SetValueAsync(1));
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Server);

    /// <summary>Opens a copy of the closed device "a" on another computer, or that device itself.</summary>
    private Cloud OpenCopy(string name)
    {
        if (name != "a")
        {
            Copy("a", name);
            // Without this, the copy would go on as the same device, as in
            // ACopiedDeviceRepeatsNoCompletedCall.
            Cloud.ResetIdentity(Path.Combine(Folder, name));
        }

        return Open(name);
    }

    private static DatabaseReference Own(Cloud cloud, string path) =>
        cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}/{path}");

    /// <summary>
    /// Needs the device to be closed, and leaves it closed so that its folder can be copied or
    /// deleted next.
    /// </summary>
    private async Task Write(string device, string name, int count)
    {
        var cloud = Open(device);
        for (var i = 0; i < count; i++)
            await Own(cloud, $"{name}/n{i}").SetValueAsync(i);
        Close(cloud);
    }

    private async Task<int> Count(string device, string name)
    {
        var cloud = Open(device);
        var found = (await Own(cloud, name).GetValueAsync()).Children.Count();
        Close(cloud);
        return found;
    }
}
