/*
 * Tests what a device keeps, shows and sends when its connection is missing, broken, slow or
 * refused. A typical test fills the cache through Profile, sets SimulatesOffline or closes the
 * device, makes changes, and then checks the cached value or what reached the server after
 * reconnecting. Some put a TcpListener in the way to delay, refuse or alter the traffic. Offline
 * writes are left unawaited at first, because their tasks finish only when the server answers.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class StartWithoutNetworkTests : DevicesTest
{
    private static readonly EmailCredential Noa = new("noa@example.org", "four strings");

    [Fact]
    public async Task StartsOfflineWithTheCachedProfile()
    {
        var options = Options("a");
        var cloud = Open(options);
        await cloud.Accounts.CreateUserAsync(Noa);
        await Profile(cloud).Child("stars").SetValueAsync(3);
        await Profile(cloud).GetCachedValueAsync();
        await Profile(cloud).Child("songs").SetValueAsync(1);
        // The server ends with its last device.
        Close(cloud);

        cloud = Open(options);
        Assert.True(await cloud.CanStartOfflineAsync());
        // CheckKnownAsync expects this unsent 4 on top of the cached 3, before and after the
        // device is reopened.
        _ = Profile(cloud).Child("stars").SetValueAsync(4);
        await CheckKnownAsync();
        Close(cloud);
        cloud = Open(options);
        await CheckKnownAsync();

        var elsewhere = Open("b");
        // The waiting write arrives first.
        await Until(() => cloud.IsConnected);
        await cloud.SettleAsync();
        // Nothing has changed on the server since the device's own write, so there is nothing to
        // refresh.
        Assert.False(await Profile(cloud).RefreshAsync());
        // While offline, the device can't hear of the change to songs, so the later refresh has
        // something to bring and returns true.
        cloud.SimulatesOffline = true;
        await elsewhere.Accounts.SignInAsync(Noa);
        await Profile(elsewhere).Child("songs").SetValueAsync(2);
        cloud.SimulatesOffline = false;
        Assert.True(await Profile(cloud).RefreshAsync());

        // Without a signed-in user there is no profile to start with offline, even though one was
        // cached before.
        await cloud.Accounts.SignOutAsync();
        cloud.SimulatesOffline = true;
        Assert.False(await cloud.CanStartOfflineAsync());

        async Task CheckKnownAsync()
        {
            var known = await Profile(cloud).GetCachedValueAsync();
            Assert.Equal((false, 4L, 1L), (known.IsFresh, known.Child("stars").Value, known.Child("songs").Value));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task KeepsOfflineProgressAfterThePasswordChanged(bool isRestarted)
    {
        var (home, school) = (Open("home"), Open("school"));
        await home.Accounts.CreateUserAsync(Noa);
        await school.Accounts.SignInAsync(Noa);
        // Settling after going offline makes sure that the following writes wait on the device
        // rather than reach the server.
        home.SimulatesOffline = true;
        await home.SettleAsync();
        var own = Profile(home);
        var practised = own.Child("songs").MergeValueAsync(
            null, new Dictionary<string, object?> { ["one"] = 1 }, own.Child("owner"), "home");
        _ = own.Child("level").SetValueAsync(2);
        EmailCredential renewed = new("noa@example.org", "another one");
        // The password changes while home is offline, so home learns of it on reconnecting and
        // loses its user, which the later wait checks.
        await school.Accounts.ChangePasswordAsync(Noa, "another one");
        if (isRestarted)
        {
            Close(home);
            home = Open("home");
        }

        home.SimulatesOffline = false;
        await Until(() => home.Accounts.CurrentUser is null);
        // After a restart this task belongs to the closed device, so it is awaited only if the
        // device kept running.
        if (!isRestarted)
            await practised;
        // Another learner may sign in first, and must not see this progress.
        await home.Accounts.SignInAnonymouslyAsync();
        Assert.False((await Profile(home).GetValueAsync()).Exists);
        Assert.False((await Profile(school).GetValueAsync()).Exists);

        await home.Accounts.SignInAsync(renewed);
        Assert.Equal("""{"level":2,"songs":{"one":1}}""", (await Profile(home).GetValueAsync()).GetRawJsonValue());
        // Signing in again after the removal shows that the kept writes were sent once; a second
        // sending would bring the value back.
        await Profile(home).RemoveValueAsync();
        await home.Accounts.SignInAsync(renewed);
        Assert.False((await Profile(home).GetValueAsync()).Exists);
    }

    /// <summary>Meanwhile the program may be closed, and another user may have signed in.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task SendsAnOfflineDeletionLater(bool isRestarted)
    {
        var home = Open("home");
        var uid = (await home.Accounts.SignInAnonymouslyAsync()).Uid;
        await Profile(home).Child("stars").SetValueAsync(3);
        home.SimulatesOffline = true;
        await home.SettleAsync();
        await home.Accounts.DeleteAndSignOutAsync();
        if (isRestarted)
        {
            Close(home);
            home = Open("home");
        }

        home.SimulatesOffline = false;
        await Until(() => home.IsConnected);
        var next = await home.Accounts.SignInAnonymouslyAsync();
        await Until(() => IsDeleted().Result);
        // The late deletion concerns the former user and must leave the new one signed in and able
        // to write.
        Assert.Equal(next, home.Accounts.CurrentUser);
        await Profile(home).Child("stars").SetValueAsync(1);

        async Task<bool> IsDeleted()
        {
            // Asking for a token of the old user works as long as the user exists. Only an error
            // that mentions the deletion counts as true; after another CloudException, Until asks
            // again.
            try
            {
                await home.Functions.CallAsync(
                    "authentication_getToken", new Dictionary<string, object?> { ["uid"] = uid });
                return false;
            }
            catch (CloudException error)
            {
                return error.Message.Contains("deleted");
            }
        }
    }

    [Fact]
    public async Task WritesOnlyChangesToTheCache()
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        // These are 500,000 characters, so writing the whole profile again would exceed the limit
        // of 200,000 bytes below.
        await Profile(cloud).SetValueAsync(Enumerable.Range(0, 100).ToDictionary(
            static i => $"event{i}", static i => new string('x', 5000)));
        Assert.Equal(100, (await Profile(cloud).GetCachedValueAsync()).Children.Count());
        // SQLite normally removes its write-ahead log when the last connection closes, so after
        // reopening, the log's length shows what the single change costs.
        Close(cloud);
        cloud = Open("a");
        await Profile(cloud).Child("event0").SetValueAsync("y");
        Assert.Equal("y", (await Profile(cloud).GetCachedValueAsync()).Child("event0").Value);
        var written = Path.Combine(
            ServerLink.GetServerFolder(cloud.Options.DeviceFolder, new(Place.Address)), "calls.db-wal");
        Assert.InRange(new FileInfo(written).Length, 0, 200_000);
    }

    [Fact]
    public async Task TransfersOnlyTheRowsThatDiffer()
    {
        var (home, school) = (Open("home"), Open("school"));
        await home.Accounts.CreateUserAsync(Noa);
        await school.Accounts.SignInAsync(Noa);
        // An even i gives a number, such as 1.5 for 6, and an odd one a list with a truth value, a
        // non-ASCII letter and a number. Device and server must agree on the rows of these mixed
        // types, or DiffersIn would count unchanged ones.
        await Profile(home).SetValueAsync(Enumerable.Range(0, 6000).ToDictionary(
            static i => $"event{i}", static object? (i) => i % 2 == 0 ? i / 4.0 : new object?[] { true, "ä", i }));
        Assert.Equal(6000, (await Profile(home).GetCachedValueAsync()).Children.Count());
        await Profile(home).Child("event0").SetValueAsync("played");
        Assert.Equal(1, await DiffersIn());
        var known = await Profile(home).GetCachedValueAsync();
        Assert.Equal((6000, "played", true), (known.Children.Count(), known.Child("event0").Value, known.IsFresh));
        Assert.False(await Profile(home).RefreshAsync());

        // One child goes and one comes, so the count stays at 6000 while two rows differ.
        await Profile(school).Child("event1").RemoveValueAsync();
        await Profile(school).Child("new/song").SetValueAsync(7);
        Assert.Equal(2, await DiffersIn());
        known = await Profile(home).GetCachedValueAsync();
        Assert.Equal((6000, 7L, true), (known.Children.Count(), known.Child("new/song").Value, known.IsFresh));
        Assert.Equal(0, await DiffersIn());

        // Counts the rows that synchronization would send.
        Task<int> DiffersIn() => home.Run(null, async () =>
        {
            // Asks the server for changes with the position that the cache has stored for this
            // node. The rows are only counted here, not put into the cache, so the next read still
            // has to fetch them.
            var node = home.NodeCache!.Find("default", Profile(home).Path)!;
            CallData news = new(await home.CallAsync(OfflineRule.Wait, "default/changes", CallData.CreateMap(
                ("path", NodePath.Join(node.Path)), ("history", node.History), ("revision", node.Revision),
                ("after", node.After))));
            return ChangedRow.Parse(news.GetText("rows")).Count();
        });
    }

    /// <summary>Long values are sent as pages of their own, and large maps as several rows.</summary>
    [Fact]
    public async Task CopiesLongValuesAndLargeMaps()
    {
        var (home, school) = (Open("home"), Open("school"));
        await home.Accounts.CreateUserAsync(Noa);
        await school.Accounts.SignInAsync(Noa);
        // The letter ä takes two bytes in UTF-8 and a quotation mark is escaped in JSON, so the
        // encoded lengths differ from the 5,000 and 30,000 characters.
        await Profile(home).SetValueAsync(new Dictionary<string, object>
        {
            ["first"] = new string('ä', 5000), ["song"] = new Dictionary<string, object> { ["words"] = Long('"') },
            ["stars"] = Enumerable.Range(0, 900).ToDictionary(static i => $"song {i}", static i => i / 2.0),
            ["text"] = new Dictionary<string, object> { ["a"] = Long('a'), ["z"] = "line\nbreak" },
        });
        await AssertSameCopyAsync();

        // The second copy starts from a filled cache, so it has to remove one entry of a large
        // map, add a long value beside another and drop a long value.
        await Profile(home).Child("stars/song 500").RemoveValueAsync();
        await Profile(home).Child("text/b").SetValueAsync(Long('b'));
        await Profile(home).Child("song").RemoveValueAsync();
        await AssertSameCopyAsync();

        static string Long(char letter) => new(letter, 30_000);

        async Task AssertSameCopyAsync()
        {
            await Profile(school).RefreshAsync();
            Assert.Equal(
                (await Profile(home).GetValueAsync()).GetRawJsonValue(),
                (await Profile(school).GetCachedValueAsync()).GetRawJsonValue());
        }
    }

    /// <summary>The value also contains writes that the server hasn't confirmed yet.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ReadsThePartsOfACachedNode(bool isOffline)
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        // The list runs from song 1000 to song 3999, so years/7 is song 1007 until the test
        // replaces it with jam.
        await Profile(cloud).SetValueAsync(new Dictionary<string, object>
        {
            ["stars"] = 3, ["years"] = Enumerable.Range(1000, 3000).Select(static i => $"song {i}"),
        });
        await Profile(cloud).GetCachedValueAsync();
        cloud.SimulatesOffline = isOffline;
        Task[] written =
        [
            Profile(cloud).Child("stars").SetValueAsync(4), Profile(cloud).Child("years/7").SetValueAsync("jam"),
        ];
        // Offline, these tasks don't finish, and the value is expected to contain both writes but
        // not to be fresh.
        if (!isOffline)
            await Task.WhenAll(written);
        // The names given are left out of the result, which is why only stars remains.
        var rest = await Profile(cloud).GetCachedValueAsync(["years"]);
        Assert.Equal((!isOffline, """{"stars":4}"""), (rest.IsFresh, rest.GetRawJsonValue()));
        var years = await Profile(cloud).Child("years").ReadCachedAsync(static () => new LineReader());
        Assert.Contains(" 7=jam ", (string?)years);
        // This doesn't wait for a server that is silent.
        Assert.False((await Profile(cloud).Child("years").GetCachedValueAsync([], isCurrent: true)).IsFresh);
    }

    /// <summary>
    /// Damage to the page named maps must leave the four waiting writes intact. With null, the data
    /// of one call are spoilt instead, and the other three must still arrive.
    /// </summary>
    [Theory]
    [InlineData("maps", 4)]
    [InlineData(null, 3)]
    public async Task KeepsWaitingCallsDespiteADamagedFile(string? page, int count)
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        await Profile(cloud).GetCachedValueAsync();
        cloud.SimulatesOffline = true;
        for (var i = 0; i < 4; i++)
            _ = Profile(cloud).Child($"event{i}").SetValueAsync(i);
        await cloud.CanStartOfflineAsync();
        Close(cloud);
        var list = Path.Combine(ServerLink.GetServerFolder(cloud.Options.DeviceFolder, new(Place.Address)), "calls.db");
        if (page is not null)
        {
            Damage(list, page);
        }
        else
        {
            // The extra brace makes the data of the lowest numbered call unreadable as JSON,
            // without touching the file's structure.
            using (Backend.SqliteStore file = new(list))
                file.Execute("UPDATE calls SET data = '{' || data WHERE number = (SELECT min(number) FROM calls)");
        }

        cloud = Open("a");
        await cloud.SettleAsync();
        await Until(() => Profile(cloud).GetValueAsync().Result.Children.Count() == count);
    }

    /// <summary>A new computer requests many pages ahead, which are lost with the connection.</summary>
    [Fact]
    public async Task ReadsAllPagesOverABreakingConnection()
    {
        var (home, school) = (Open("home"), Open("school"));
        await home.Accounts.CreateUserAsync(Noa);
        await Profile(home).SetValueAsync(Enumerable.Range(0, 12_000).ToDictionary(
            static i => $"event{i}", static object? (i) => new Dictionary<string, object> { ["n"] = i }));
        await school.Accounts.SignInAsync(Noa);
        // Not awaited, so that the connection can be broken while pages are on their way.
        var read = Profile(school).GetCachedValueAsync();
        // At most ten breaks, about 200 ms in total, then the reading is left alone and can
        // finish.
        for (var breaks = 0; breaks < 10 && !read.IsCompleted; breaks++)
        {
            await Task.Delay(20, TestContext.Current.CancellationToken);
            school.SimulatesOffline = true;
            school.SimulatesOffline = false;
        }

        Assert.Equal((await Profile(home).GetValueAsync()).GetRawJsonValue(), (await read).GetRawJsonValue());
    }

    [Fact]
    public async Task WaitingCallsTakeLittleDiskSpace()
    {
        var cloud = Open("a");
        await cloud.Accounts.CreateUserAsync(Noa);
        cloud.SimulatesOffline = true;
        for (var i = 0; i < 1500; i++)
            _ = Profile(cloud).Child($"event{i}").SetValueAsync(i);
        await cloud.CanStartOfflineAsync();
        var log = Path.Combine(
            ServerLink.GetServerFolder(cloud.Options.DeviceFolder, new(Place.Address)), "calls.db-wal");
        // For 1500 calls this allows 4,000 bytes each on average.
        Assert.InRange(new FileInfo(log).Length, 0, 6_000_000);
    }

    [Fact]
    public async Task KeepsNothingOnASharedComputer()
    {
        var options = Options("a");
        var cloud = Open(options);
        await cloud.Accounts.CreateUserAsync(Noa);
        await Profile(cloud).Child("stars").SetValueAsync(3);
        await Profile(cloud).GetCachedValueAsync();
        Close(cloud);
        // Opening the same device without persistence also clears what the earlier session stored:
        // even the former options can't start offline afterwards.
        cloud = Open(options with { EnablePersistence = false });
        Assert.False(await cloud.CanStartOfflineAsync());
        Close(cloud);
        Assert.False(await Open(options).CanStartOfflineAsync());
    }

    [Fact]
    public async Task SubscribesDespiteASlowServer()
    {
        using TcpListener way = new(IPAddress.Loopback, 0);
        // The system completes TCP connections to a listening socket before they are accepted, so
        // the device connects but hears nothing.
        way.Start();
        // The cloud opens after a while, even without a response.
        var cloud = Open(Options("a") with { Location = $"http://{way.LocalEndpoint}" });
        var subscribed = cloud.Messaging.SubscribeAsync("songs");
        using var device = await way.AcceptTcpClientAsync(TestContext.Current.CancellationToken);
        Uri place = new(Place.Address);
        using TcpClient server = new(place.Host, place.Port);
        // These two copies relay the traffic in both directions from here on; they run until a
        // side closes, so they aren't awaited.
        _ = device.GetStream().CopyToAsync(server.GetStream(), TestContext.Current.CancellationToken);
        _ = server.GetStream().CopyToAsync(device.GetStream(), TestContext.Current.CancellationToken);
        await subscribed;
    }

    [Fact]
    public async Task AnErrorOfAProxyDoesNotContainItsPassword()
    {
        using TcpListener proxy = new(IPAddress.Loopback, 0);
        proxy.Start();
        _ = Refuse();
        HttpClient.DefaultProxy = new WebProxy($"http://noa:secret@{proxy.LocalEndpoint}", false, ["127.0.0.1"]);
        var cloud = Open(Options("a") with { Location = "https://school.example" });
        await Until(() => cloud.ConnectionError is not null);
        Assert.Equal("This network's proxy doesn't let you reach school.example.", cloud.ConnectionError);
        using var client = cloud.Web.CreateClient();
        foreach (var host in new[] { CloudHosts.Flows, "elsewhere.example" })
        {
            var error = await Assert.ThrowsAsync<HttpRequestException>(() => client.GetAsync($"https://{host}"));
            Assert.Equal((HttpRequestError.ProxyTunnelError, false),
                (error.HttpRequestError, error.ToString().Contains("secret")));
        }

        async Task Refuse()
        {
            while (true)
            {
                using var device = await proxy.AcceptTcpClientAsync(TestContext.Current.CancellationToken);
                await device.GetStream().ReadAtLeastAsync(new byte[4096], 1);
                await device.GetStream().WriteAsync("HTTP/1.1 403 Forbidden\r\n\r\n"u8.ToArray());
            }
        }
    }

    [Fact]
    public async Task KeepsWritesUntilAnOutdatedServerIsUpdated()
    {
        // Shared with Answer, which reads it when a server's first bytes arrive, so a change
        // affects later connections and not those already answered.
        var isOld = false;
        using TcpListener way = new(IPAddress.Loopback, 0);
        way.Start();
        _ = Relay();
        var cloud = Open(Options("a") with { Location = $"http://{way.LocalEndpoint}" });
        await cloud.Accounts.CreateUserAsync(Noa);
        // Sets both flags: the device goes offline, and its next connection will seem to reach an
        // old server.
        cloud.SimulatesOffline = isOld = true;
        var written = Profile(cloud).SetValueAsync(1);
        cloud.SimulatesOffline = false;
        Assert.StartsWith("The server is older", await cloud.Outdated);
        Assert.Equal((false, "noa@example.org"), (written.IsCompleted, cloud.Accounts.CurrentUser?.Email));
        isOld = false;
        await written;

        async Task Relay()
        {
            Uri place = new(Place.Address);
            while (true)
            {
                var device = await way.AcceptTcpClientAsync(TestContext.Current.CancellationToken);
                TcpClient server = new(place.Host, place.Port);
                _ = device.GetStream().CopyToAsync(server.GetStream(), TestContext.Current.CancellationToken);
                _ = Answer(server.GetStream(), device.GetStream());
            }
        }

        async Task Answer(NetworkStream server, NetworkStream device)
        {
            // Only the first bytes are searched for the header; the rest is passed on unchanged.
            // Latin-1 maps a byte to one character and back, so the conversion loses nothing.
            var answer = new byte[4096];
            var length = await server.ReadAsync(answer, TestContext.Current.CancellationToken);
            var told = Encoding.Latin1.GetString(answer, 0, length);
            await device.WriteAsync(Encoding.Latin1.GetBytes(
                isOld ? told.Replace(ProtocolVersion.Header, "Former-Word") : told));
            await server.CopyToAsync(device, TestContext.Current.CancellationToken);
        }
    }

    /// <summary>
    /// The expected word is the last one before "is older": "The server is older" gives server. A
    /// null result means that no side is outdated.
    /// </summary>
    [Theory]
    [InlineData(null, "server")]
    [InlineData("1 1 1000", "server")]
    [InlineData("1 9 99999999", null)]
    [InlineData("8 9 99999999", "Tirro")]
    public void NamesTheOutdatedSide(string? told, string? older) =>
        Assert.Equal(older, ProtocolVersion.FindMismatch(told)?.Split(" is older")[0].Split(' ')[^1]);

    protected override TestCloudLocation Prepare() => new RunningServer(Path.Combine(Folder, "server"));

    /// <summary>
    /// Looks up the current user at each call, so the same expression names another node after a
    /// new sign-in, and fails while nobody is signed in.
    /// </summary>
    private static DatabaseReference Profile(Cloud cloud) =>
        cloud.Database.Root.Child($"v1/users/{cloud.Accounts.CurrentUser!.Uid}/apps/tirro");
}
