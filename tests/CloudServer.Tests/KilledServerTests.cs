/*
 * Checks that no write is lost or applied twice when connections, the server or PostgreSQL break
 * down. One test lets ten devices practise during repeated kills and compares the outcome at the
 * end, the other closes a device while its calls still wait for a dead server. The server runs as
 * a process of its own that Prepare creates from _settings, so a test has to fill these in before
 * it opens its first device.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class KilledServerTests : DevicesTest
{
    /// <summary>The number of times that the server is killed. The default finds common faults; KILLS=50 is more
    /// thorough.</summary>
    private static readonly int Kills = int.Parse(Environment.GetEnvironmentVariable("KILLS") ?? "3");

    private ServerProcess? _server;
    private string[] _settings = [];

    [Theory]
    [InlineData("every connection")]
    [InlineData("the server")]
    [InlineData("the server before PostgreSQL")]
    [InlineData("PostgreSQL")]
    public async Task AppliesEveryWriteExactlyOnceDespiteCrashes(string killed)
    {
        // The case that kills PostgreSQL gets an instance of its own, so that the one behind
        // Postgres.Database() keeps running. Two of the four cases leave the settings empty.
        var postgres = killed == "PostgreSQL" ? new Postgres() : null;
        if (killed.Contains("PostgreSQL"))
            _settings = ["--Cloud:Postgres", postgres?.NewDatabase() ?? Postgres.Database()];
        List<Cloud> devices = [];
        for (var i = 0; i < 10; i++)
            devices.Add(await SignedIn($"device{i}"));
        Practice practice = new(devices);
        var all = practice.RunAsync();
        for (var i = 0; i < Kills; i++)
        {
            var before = practice.Rounds;
            // Waits for more than ten further rounds, so that the devices have recovered from the
            // last kill and are busy again when the next one comes.
            await Until(() => practice.Rounds > before + 10);
            // A random delay moves the kill to a different point within a round.
            await Task.Delay(Random.Shared.Next(200));
            if (killed == "every connection")
            {
                foreach (var device in devices)
                    device.SimulatesOffline = true;
                await Task.Delay(Random.Shared.Next(20));
                foreach (var device in devices)
                    device.SimulatesOffline = false;
            }
            else if (killed == "PostgreSQL")
            {
                postgres!.Kill();
                postgres.Start();
            }
            else
            {
                _server!.Kill();
                _server.Start();
            }
        }

        practice.End();
        // A call that never completes fails the test here instead of blocking it.
        await all.WaitAsync(TimeSpan.FromSeconds(30));
        await practice.CheckAsync();
    }

    [Fact]
    public async Task SendsWaitingCallsAfterARestart()
    {
        var cloud = await SignedIn("a");
        var uid = cloud.Accounts.CurrentUser!.Uid;
        _server!.Kill();
        // The device has to notice the loss first, so that the calls below are kept for later.
        await Until(() => !cloud.IsConnected);
        // Not awaited, because it can't complete without a server.
        var played = Mine(cloud).SetValueAsync("offline");
        cloud.Recorder.LogEvent("song_play");
        Close(cloud);

        // The progress belongs to the account that has signed out here.
        cloud = Open("a");
        Assert.Equal(uid, cloud.Accounts.CurrentUser?.Uid);
        await cloud.Accounts.SignOutAsync();
        Close(cloud);
        Assert.False(played.IsCompleted);

        _server.Start();
        cloud = Open("a");
        await Until(() => cloud.IsConnected);
        await cloud.SettleAsync();
        Assert.Null(cloud.Accounts.CurrentUser);
        Assert.Equal("song_play", (await cloud.Recorder.ReadAsync(1)).Single().Name);
        using Backend.SqliteStore file = new(CloudFile);
        // Reads the server's database file directly, because nobody is signed in on the device any
        // more.
        Assert.Equal("offline", new NodeStore(file).Read("default", ["v1", "users", uid, "played"]));

        DatabaseReference Mine(Cloud device) => device.Database.Root.Child($"v1/users/{uid}/played");
    }

    protected override TestCloudLocation Prepare() =>
        new ProcessLocation(_server = new ServerProcess(Folder, _settings));

    private sealed class ProcessLocation(ServerProcess server) : TestCloudLocation
    {
        public override string Address => server.Address;

        public override string OutboxOf(string device) => "";

        public override void Dispose() => server.Dispose();
    }
}
