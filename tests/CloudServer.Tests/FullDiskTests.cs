using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class FullDiskTests : DevicesTest
{
    /// <param name="trouble">There are as many pages as there may be, or the disk can only be read, as a system leaves
    /// it after an error.</param>
    [Theory]
    [InlineData("max_page_count = 1")]
    [InlineData("query_only = 1")]
    public async Task ADeviceKeepsWritesWhileTheServersDiskIsFull(string trouble)
    {
        var device = await SignedIn("a");
        var text = new string('x', 60_000);
        var cloud = ((RunningServer)Place).Core;
        await cloud.RunAsync(() => cloud.Store.QueryNumber("PRAGMA " + trouble));
        var node = device.Database.Root.Child("n");
        var played = node.UpdateChildrenAsync(new Dictionary<string, object?> { ["text"] = text, ["times"] = 1 });
        // This write alone would fit on the disk.
        var later = node.Child("times").SetValueAsync(2);
        await Until(() => !device.IsConnected);
        // The device reconnects and is disconnected again, too briefly for polling.
        Assert.True(await Task.Run(() => SpinWait.SpinUntil(() => device.IsConnected, TimeSpan.FromSeconds(30))));
        await Until(() => !device.IsConnected);
        Assert.False(played.IsCompleted || later.IsCompleted);
        // The writes are kept over a restart, and the next server has room.
        Close(device);
        device = Open("a");
        await Until(() => device.IsConnected);
        await device.SettleAsync();
        Assert.Equal(
            $$"""{"text":"{{text}}","times":2}""",
            (await device.Database.Root.Child("n").GetValueAsync()).GetRawJsonValue());
    }

    [Fact]
    public async Task CompletesADeletionOnceTheDiskHasRoom()
    {
        var device = await SignedIn("a");
        var own = device.Database.Root.Child($"v1/users/{device.Accounts.CurrentUser!.Uid}");
        await own.SetValueAsync(Enumerable.Range(10_000, 4000).ToDictionary(
            static i => $"{i}", static object? (_) => new Dictionary<string, object?> { ["n"] = 1 }));
        var cloud = ((RunningServer)Place).Core;
        await cloud.RunAsync(() => cloud.Store.Execute("""
            CREATE TRIGGER full BEFORE DELETE ON maps WHEN old.path LIKE '%/12000/'
                BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END
            """));
        await device.Accounts.DeleteAsync();
        Assert.Null(device.Accounts.CurrentUser);
        Assert.InRange(await cloud.RunAsync(() => Left(cloud.Store)), 1, 4000);
        await cloud.RunAsync(() => cloud.Store.Execute("DROP TRIGGER full"));
        Close(device);
        Open("a");
        using Backend.SqliteStore file = new(CloudFile);
        await Until(() => Left(file) == 0);

        static long Left(CloudStore store) =>
            store.QueryNumber("SELECT (SELECT COUNT(*) FROM maps) + (SELECT COUNT(*) FROM accounts)");
    }

    [Fact]
    public async Task WritesBeyondTheDailyQuotaWait()
    {
        SteppedTime time = new();
        var (busy, learner) = (await SignedIn("a"), await SignedIn("b"));
        Place.Time = time;
        var text = Enumerable.Range(0, 12).ToDictionary(
            static i => $"{i}", static object? (_) => new string('x', 50_000));
        await busy.Database.Root.Child("n1").SetValueAsync(text);
        var late = busy.Database.Root.Child("n2").SetValueAsync(text);
        await Until(() => !busy.IsConnected);
        await learner.Database.Root.Child("n3").SetValueAsync(text);
        Assert.False(late.IsCompleted);
        time.Now += TimeSpan.FromDays(1);
        await late;
    }

    /// <summary>The server removes the old value in batches, and checks the write again after each.</summary>
    [Fact]
    public async Task ALargeSharedNodeCountsOnceWhenItIsReplaced()
    {
        var (operators, learner) = (await SignedIn("a"), await SignedIn("b"));
        await operators.Database.Root.Child("common").PublishAsync(Enumerable.Range(0, 3500).ToDictionary(
            static i => $"{i}", static object? (_) => new Dictionary<string, object> { ["a"] = 1 }));
        // Counted twice, the write would exceed the daily limit.
        var replaced = learner.Database.Root.Child("common").SetValueAsync(
            Enumerable.Range(0, 600).ToDictionary(static i => $"{i}", static object? (i) => i));
        await replaced.WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken);
    }

    /// <summary>The database rolls back all changes of a turn, and the server tries each of them again alone.</summary>
    [Fact]
    public async Task AChangeCountsOnceAlsoIfItsNeighbourHasNoRoom()
    {
        await SignedIn("a");
        var cloud = ((RunningServer)Place).Core;
        await cloud.RunAsync(() => cloud.Store.Execute("""
            CREATE TRIGGER full BEFORE INSERT ON maps WHEN new.path = 'default/full/'
                BEGIN SELECT RAISE(ROLLBACK, 'database or disk is full'); END
            """));
        var (learner, neighbour) = (await SignedInFrom("10.0.0.1"), await SignedInFrom("10.0.0.2"));
        // The learner must come first in the queue, having used less time.
        for (var i = 0; i < 20; i++)
            await Write(neighbour, "kept/n", length: 10);
        // Counted twice, the write would exceed the daily limit.
        var (kept, lost) = await cloud.RunAsync(
            () => (Write(learner, "kept/n", length: 700_000), Write(neighbour, "full/n", length: 10)));
        await kept;
        await Assert.ThrowsAnyAsync<CloudException>(() => lost);

        async Task<Caller> SignedInFrom(string address)
        {
            Caller caller =
                new(new Outbox(Path.Combine(Folder, "outbox"))) { NetworkAddress = address, DeviceToken = address };
            await cloud.Dispatcher.AnswerAsync(caller, nameof(Accounts.SignInAnonymouslyAsync), default);
            return caller;
        }

        Task<object?> Write(Caller caller, string path, int length) => cloud.Dispatcher.AnswerAsync(
            caller, "default/write",
            new(CallData.CreateMap(("writes", NodeWrite.ToData([new(path.Split('/'), 1L)]))), length: length));
    }

    /// <summary>Otherwise the writes would wait on that computer until the same user logs in there again.</summary>
    [Fact]
    public async Task SigningOutKeepsWaitingWrites()
    {
        SteppedTime time = new();
        var device = await SignedIn("a");
        Place.Time = time;
        var own = device.Database.Root.Child($"v1/users/{device.Accounts.CurrentUser!.Uid}");
        var text = Enumerable.Range(0, 12).ToDictionary(
            static i => $"{i}", static object? (_) => new string('x', 50_000));
        await own.Child("n1").SetValueAsync(text);
        var late = own.Child("n2").SetValueAsync(text);
        await device.Accounts.SignOutAsync();
        await Until(() => !device.IsConnected);
        time.Now += TimeSpan.FromDays(1);
        await late;
        using Backend.SqliteStore file = new(CloudFile);
        Assert.Equal(24, file.QueryNumber("SELECT COUNT(*) FROM maps WHERE instr(path, '/users/') > 0"));
    }

    /// <summary>The full disk has prevented the list of pending writes from being shortened.</summary>
    [Fact]
    public async Task AFullDiskDoesNotMixUpTheUsersOfADevice()
    {
        var device = await SignedIn("a");
        using (Backend.SqliteStore list = new(Path.Combine(device.Folder, "calls.db")))
        {
            list.Execute("""
                CREATE TRIGGER full BEFORE DELETE ON calls
                    BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END
                """);
            await device.Accounts.SignOutAsync();
            await device.SettleAsync();
            list.Execute("DROP TRIGGER full");
        }

        var next = await device.Accounts.SignInAnonymouslyAsync();
        Close(device);
        device = Open("a");
        await device.Database.Root.Child($"v1/users/{device.Accounts.CurrentUser!.Uid}/stars").SetValueAsync(7);
        // The repeated log-out would end this session at the next start.
        Close(device);
        Assert.Equal(next.Uid, Open("a").Accounts.CurrentUser?.Uid);
    }

    /// <summary>If its answer is lost, the device repeats it.</summary>
    [Fact]
    public async Task TheServerRecognisesACallThatTheDeviceCouldNotSave()
    {
        var device = await SignedIn("a");
        using Backend.SqliteStore list = new(Path.Combine(device.Folder, "calls.db"));
        list.Execute("""
            CREATE TRIGGER full BEFORE INSERT ON calls
                BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END
            """);
        await device.Database.Root.Child("n").SetValueAsync(1);
        await device.Database.Root.Child("n").SetValueAsync(2);
        using Backend.SqliteStore file = new(CloudFile);
        Assert.Equal(2, file.QueryNumber("SELECT COUNT(*) FROM done"));
    }

    /// <summary>A device is new if its folder was copied to another computer, for example.</summary>
    /// <param name="table">The table in which there is no room for it.</param>
    [Theory]
    [InlineData("readers")]
    [InlineData("codes")]
    public async Task AFullDiskDoesNotSignOutANewDevice(string table)
    {
        var device = await SignedIn("a");
        await SignedIn("b");
        Close(device);
        Cloud.ResetIdentity(Path.Combine(Folder, "a"));
        var cloud = ((RunningServer)Place).Core;
        await cloud.RunAsync(() => cloud.Store.Execute($"""
            CREATE TRIGGER full BEFORE INSERT ON {table} BEGIN SELECT RAISE(ABORT, 'database or disk is full'); END
            """));
        device = Open("a");
        await device.Database.Root.Child($"v1/users/{device.Accounts.CurrentUser!.Uid}/stars").SetValueAsync(7);
    }

    [Fact]
    public async Task ConfirmsAWriteOnlyOnceItIsOnTheDisk()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "A file that somebody uses can't be taken away there.");
        var device = await SignedIn("a");
        // Without the log file, nothing can be committed.
        File.Delete(CloudFile + "-wal");
        var played = device.Database.Root.Child("n").SetValueAsync(7);
        await Until(() => !device.IsConnected);
        Assert.False(played.IsCompleted);
        Close(device);
        Assert.Equal(7L, (await Open("a").Database.Root.Child("n").GetValueAsync()).Value);
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Folder, "--Cloud:DailyMegabytes", "2");
}
