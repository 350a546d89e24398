/*
 * Tests that a caller who sends too much, too often or without permission neither slows others
 * down nor reads or changes their data. Some tests use the server's parts directly, such as
 * MemoryQuota, FairQueue and ConnectionLimit; others let devices, raw web sockets or plain HTTP
 * requests reach a running server. Tests that need Core open a device first or sign one in,
 * because the in-process server runs only after its address has been read. A ServerProcess is used
 * where the behaviour of a separate server matters.
 */
using System.Net;
using System.Net.WebSockets;
using Backend;
using Backend.Tests;
using Microsoft.AspNetCore.Http;

namespace CloudServer.Tests;

public sealed class StrangerTests : DevicesTest
{
    private const int LargestCall = Backend.CloudProtocol.MaxCallLength;

    [Fact]
    public async Task LargeCallsWaitWithoutDelayingOthers()
    {
        // The share is exactly one largest call, so the first acquisition leaves no room, not even
        // for the 10 bytes asked for later.
        MemoryQuota shares = new(LargestCall);
        using CancellationTokenSource gone = new();
        var large = await shares.AcquireAsync("stranger", LargestCall, CancellationToken.None);
        var second = shares.AcquireAsync("stranger", LargestCall, gone.Token);
        // This waits for memory and also behind the second request. The learner's equally large
        // request, under another key, is granted meanwhile.
        var small = shares.AcquireAsync("stranger", 10, CancellationToken.None);
        (await shares.AcquireAsync("learner", LargestCall, CancellationToken.None)).Dispose();
        Assert.False(second.IsCompleted || small.IsCompleted);

        // A cancelled request must leave the queue, or the small one would stay stuck behind it
        // after the memory is given back.
        await gone.CancelAsync();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => second);
        large.Dispose();
        (await small).Dispose();
        // Takes the whole share ten times; a byte kept by the cancelled request would make this
        // wait forever.
        for (var i = 0; i < 10; i++)
            (await shares.AcquireAsync("stranger", LargestCall, CancellationToken.None)).Dispose();
    }

    [Fact]
    public void TheQueueServesTheCallerThatUsedLeast()
    {
        FairQueue<string> queue = new();
        Dictionary<string, int> done = [];
        // Many learners share an address, and one of them never stops. Another learner has an address of their own.
        for (var i = 0; i < 300; i++)
            queue.Enqueue("crowd", "school", $"pupil {i % 3}");
        for (var i = 0; i < 300; i++)
            queue.Enqueue("greedy", "school", "stranger");
        for (var i = 0; i < 300; i++)
            queue.Enqueue("learner", "home", "learner");
        // Time is shared equally between addresses, then between callers at one address. The
        // learner's calls cost half, so home gets about two thirds of 400, or 267, and school 133.
        // Split among three pupils and the stranger, that leaves about 33 for greedy.
        for (var i = 0; i < 400; i++)
        {
            Assert.True(queue.TryDequeue(out var who));
            done[who] = done.GetValueOrDefault(who) + 1;
            // Each call of the learner takes half as long as all others.
            if (who == "learner")
                queue.Charge(10_000_000, "home", who);
            else
                queue.Charge(20_000_000, "school", who == "greedy" ? "stranger" : $"pupil {done[who] % 3}");
        }

        Assert.InRange(done["learner"], 260, 272);
        Assert.InRange(done["greedy"], 30, 36);

        // New callers come before those that have used much time.
        queue.Enqueue("newcomer", "school", "newcomer");
        // This caller's address is new as well, so it comes before the newcomer, whose address has
        // already used much time.
        queue.Enqueue("another", "elsewhere", "another");
        Assert.True(queue.TryDequeue(out var next) && next == "another");
        queue.Charge(1, "elsewhere", "another");
        // The learner may still be served first, as both addresses have used about the same time;
        // within school, the newcomer then precedes the crowd.
        while (queue.TryDequeue(out next) && next == "learner")
            queue.Charge(10_000_000, "home", "learner");
        Assert.Equal("newcomer", next);
    }

    [Fact]
    public async Task ManyConnectionsOfOneCallerDoNotDelayANeighbour()
    {
        MemoryQuota shares = new(1 << 20);
        var under = await Task.WhenAll(Enumerable.Range(0, 39).Select(_ => Ask("stranger")));
        // Queued before the neighbour's request. In plain order of arrival, the two shares
        // released below would go to these and not to the neighbour.
        var waiting = Enumerable.Range(0, 1000).Select(_ => Ask("stranger")).ToList();
        var neighbour = Ask("neighbour");
        Assert.False(neighbour.IsCompleted);
        under[0].Dispose();
        under[1].Dispose();
        (await neighbour.WaitAsync(TimeSpan.FromMinutes(1))).Dispose();
        Assert.InRange(waiting.Count(static call => call.IsCompleted), 0, 3);

        Task<IDisposable> Ask(string who) => shares.AcquireAsync("school", 10_000, CancellationToken.None, who);
    }

    [Fact]
    public async Task AnswersCallsBetweenThePartsOfLongOnes()
    {
        Open("a");
        var core = ((RunningServer)Place).Core;
        List<string> done = [];
        // The first await ends when the three commits have been started inside the core, the
        // second when their parts have run.
        await await core.RunAsync(() => Task.WhenAll(
            core.Dispatcher.CommitEachAsync("here", Parts("a")), core.Dispatcher.CommitEachAsync("here", Parts("b")),
            core.Dispatcher.CommitEachAsync("there", Parts("c"))));
        Assert.Equal("a1", done[0]);
        // Of seven entries, the answer and the first part from the other address must be among the
        // first four, not after a and b have finished.
        Assert.InRange(done.IndexOf("answer"), 1, 3);
        Assert.InRange(done.IndexOf("c1"), 1, 3);
        // Sorted, the list shows that nothing was lost or run twice.
        Assert.Equal(["a1", "a2", "answer", "b1", "b2", "c1", "c2"], done.Order());

        // Each takes longer than the time limit for two parts.
        IEnumerable<Action> Parts(string name) => Enumerable.Range(1, 2).Select(i => (Action)(() =>
        {
            done.Add($"{name}{i}");
            // The response needs another step in the queue.
            if (done.Count == 1)
                core.Post(() => core.Post(() => done.Add("answer")));
            Thread.Sleep(10);
        }));
    }

    [Fact]
    public async Task LimitsTheLengthOfTrackedLinksAndRequests()
    {
        Open("a");
        using HttpClient client = new();
        // Otherwise the body might still be sent while the server refuses it.
        client.DefaultRequestHeaders.ExpectContinue = true;
        // A link of 10,000 characters is accepted and one of 100,000 refused. What is stored of
        // the accepted one is still limited to 1000 characters, as the query below checks.
        Assert.Equal(HttpStatusCode.OK, await Track(10_000));
        Assert.Equal(HttpStatusCode.RequestEntityTooLarge, await Track(100_000));
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync($"{Place.Address}/web/no%20host/x")).StatusCode);
        var records = ((RunningServer)Place).Core.Store;
        Assert.InRange(
            await ((RunningServer)Place).Core.RunAsync(
                () => records.QueryNumber("SELECT MAX(LENGTH(parameters)) FROM records WHERE name = 'link_tracked'")),
            1, 1000);

        async Task<HttpStatusCode> Track(int length) => (await client.PostAsync(
            $"{Place.Address}/web/links.tirro.example/track",
            new StringContent($$"""{"link":"{{new string('x', length)}}","type":"deeplink"}"""))).StatusCode;
    }

    [Fact]
    public async Task AnInterruptedRequestIsNotLoggedAsAnError()
    {
        Open("a");
        DefaultHttpContext context = new();
        (context.Request.Method, context.Request.Scheme, context.Request.Host) = ("POST", "https", new("cloud"));
        (context.Request.ContentLength, context.Request.Body) = (50, new BrokenBody());
        // Any other exception would fill the log.
        await Assert.ThrowsAsync<BadHttpRequestException>(() => HostProxy.AnswerAsync(
            context, ((RunningServer)Place).Core, new MemoryQuota(1 << 20), CloudHosts.Links, "resolve"));
    }

    /// <summary>The data are larger than a single message may be.</summary>
    [Fact]
    public async Task ReadsLargeNodesInPagesDuringWrites()
    {
        var stranger = await SignedIn("stranger");
        var heap = stranger.Database.Root.Child($"v1/users/{stranger.Accounts.CurrentUser!.Uid}");
        foreach (var name in new[] { "a", "b" })
        {
            await heap.Child(name).SetValueAsync(
                Enumerable.Range(0, 9000).ToDictionary(static i => $"{i}", static object? (i) => i));
        }

        DatabaseEvent? heard = null;
        heap.ValueChanged += e => heard = e;
        // The writes replace existing children while the pages are read, so the count must stay at
        // 18,000 whatever mix of old and new values the read finds.
        var writing = Task.WhenAll(Enumerable.Range(0, 50).Select(i => heap.Child($"a/{i}").SetValueAsync(-1)));
        var read = await heap.GetValueAsync();
        Assert.Equal(18_000, read.Children.Sum(static child => child.Children.Count()));
        await writing;
        var expected = (await heap.GetValueAsync()).GetRawJsonValue();
        Assert.Contains("\"49\":-1,", expected);
        await Until(() => heard?.Snapshot?.GetRawJsonValue() == expected);

        // More events than are returned.
        await ((RunningServer)Place).Core.RunAsync(() =>
        {
            var core = ((RunningServer)Place).Core;
            // Replaces the node on the server side and reports commits as missed, after which the
            // listener has to arrive at the new value.
            core.Nodes.Write(core.Database.Name, new([.. heap.Path, "a"], 7L));
            core.Database.OnCommitsMissed();
            return true;
        });
        await Until(() => heard?.Snapshot?.Child("a").Value is 7L);
    }

    [Fact]
    public async Task ChecksOwnershipInLargeNodes()
    {
        var (learner, other) = (await SignedIn("learner"), await SignedIn("other"));
        var heap = learner.Database.Root.Child("common");
        var part = Enumerable.Range(0, 25_000).ToDictionary(static i => $"{i}", static object? (i) => i);
        foreach (var name in new[] { "a", "b", "c" })
            await heap.Child(name).PublishAsync(part);
        Assert.Equal(3, (await heap.GetValueAsync()).Children.Count());
        // The other learner's own node is stored behind all these.
        var own = heap.Child($"d/users/{other.Accounts.CurrentUser!.Uid}");
        // From here on, a node of another user lies under common, behind 75,000 other children. A
        // check that covered only the first pages would miss it.
        await other.Database.Root.Child(NodePath.Join(own.Path)).SetValueAsync(1);
        await Fails(CloudError.PermissionDenied, heap.GetValueAsync());
        await Fails(CloudError.PermissionDenied, heap.RemoveValueAsync());
        // The refused removal must not have deleted the parts that come before the foreign node.
        Assert.Equal(25_000, (await heap.Child("a").GetValueAsync()).Children.Count());
        // With its owner deleted, the foreign node no longer prevents the removal.
        await other.Accounts.DeleteAsync();
        await heap.RemoveValueAsync();
    }

    [Fact]
    public async Task ReadsRecordsInPages()
    {
        var stranger = await SignedIn("stranger");
        for (var i = 0; i < 160; i++)
            stranger.Recorder.LogEvent("song_play", [new("n", new string('x', 30_000))]);
        // The next call is answered after them.
        Assert.Equal(160, (await stranger.Recorder.ReadAsync(int.MaxValue)).Count);
        Assert.Equal(3, (await stranger.Recorder.ReadAsync(3)).Count);
    }

    /// <summary>An unexpected error would be logged for each call.</summary>
    [Theory]
    [InlineData(-1L, null)]
    [InlineData(5L, "text")]
    [InlineData(5L, new[] { "list" })]
    public async Task ReadsRecordsWhateverIsAskedFor(long count, object? before)
    {
        var stranger = await SignedIn("stranger");
        stranger.Recorder.LogEvent("song_play");
        // The call is made directly, so that before can hold a text or a list. Such values must
        // neither cause an error nor hide the record: one comes back for a count of 5, and none
        // for -1.
        var read = await stranger.Run(null, () => stranger.CallAsync(
            OfflineRule.Fail, "records/read", CallData.CreateMap(("count", count), ("before", Tree.Normalise(before)))));
        Assert.Equal(count > 0 ? 1 : 0, Tree.Children(read).Count());
    }

    /// <summary>
    /// An IPv4 address in IPv6 form counts as the plain one. Of these IPv6 addresses only the first
    /// three groups count, so 7:1 and 7:ff00 share a key and 8:1 gets another.
    /// </summary>
    [Theory]
    [InlineData("::ffff:10.0.0.1", "10.0.0.1")]
    [InlineData("2001:db8:7:1::5", "2001:db8:7::")]
    [InlineData("2001:db8:7:ff00:1:2:3:4", "2001:db8:7::")]
    [InlineData("2001:db8:8:1::5", "2001:db8:8::")]
    public void GroupsTheAddressesOfANetwork(string address, string place) =>
        Assert.Equal(place, MemoryQuota.GetNetworkKey(IPAddress.Parse(address)));

    [Fact]
    public void ClosesTheOldestIdleConnectionOfAnAddress()
    {
        ConnectionLimit all = new(3);
        List<string> ended = [];
        var (learner, first, second) = (Open("learner"), Open("first"), Open("second"));
        // An activity with a user's name protects a connection more than one without: first was
        // active later than the learner, yet is closed before it.
        learner.OnActivity("learner");
        first.OnActivity();
        Open("third");
        Open("fourth");
        Assert.Equal(["second", "first"], ended);
        // Another address has a limit of its own, so nothing is closed here.
        all.Add("elsewhere", () => ended.Add("elsewhere")).Dispose();
        second.Dispose();
        // Leaves third and fourth, so fifth still fits into the limit of 3, and sixth pushes out
        // third, the oldest.
        learner.Dispose();
        Open("fifth");
        Assert.Equal(2, ended.Count);
        Open("sixth");
        Assert.Equal("third", ended[^1]);

        OpenConnection Open(string who) => all.Add("school", () => ended.Add(who));
    }

    [Fact]
    public void LimitsTheConnectionsOfOneUser()
    {
        ConnectionLimit all = new(20);
        List<string> ended = [];
        Open("classmate").OnActivity("classmate");
        // With the classmate these are 101 connections against a limit of 20, so 81 are closed.
        // None of them is the classmate's, although it is the oldest.
        for (var i = 0; i < 100; i++)
            Open("pupil").OnActivity("pupil");
        Assert.Equal(81, ended.Count);
        Assert.DoesNotContain("classmate", ended);

        OpenConnection Open(string who) => all.Add("school", () => ended.Add(who));
    }

    [Fact]
    public async Task AConnectionThatFailsToCloseDoesNotBlockOthers()
    {
        using BufferMonitor memory = new();
        TaskCompletionSource ended = new();
        // Exceeds the limit for one address.
        Hold("a", static () => throw new ObjectDisposedException("socket"));
        Hold("b", ended.SetResult);
        await memory.StartAsync(TestContext.Current.CancellationToken);
        await ended.Task.WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken);
        // The service must survive the exception from closing a, and go on to b.
        Assert.False(memory.ExecuteTask!.IsCompleted);
        await memory.StopAsync(TestContext.Current.CancellationToken);

        void Hold(string address, Action end)
        {
            var held = memory.StartWatching(address, end);
            // These are 100 MiB for each of the two connections.
            held.Add(100 << 20);
            held.BeginWaiting();
        }
    }

    [Fact]
    public async Task ANewConnectionReplacesAnIdleOne()
    {
        using RunningServer small = new(Path.Combine(Folder, "small"), "--Cloud:ComputersPerAddress", "1");
        var address = new UriBuilder(small.Address) { Scheme = "ws", Path = Backend.CloudProtocol.ConnectPath }.Uri;
        var end = TestContext.Current.CancellationToken;
        var sockets = Enumerable.Range(0, 4).Select(static _ => new ClientWebSocket()).ToList();
        foreach (var socket in sockets)
            await socket.ConnectAsync(address, end);
        // The server may accept the first connections in another order.
        var received = sockets.ConvertAll(socket => socket.ReceiveAsync(new byte[10], end));
        // One of the older connections is expected to end first, not the last one opened, and its
        // pending receive then throws.
        var ended = await Task.WhenAny(received);
        Assert.NotEqual(received[^1], ended);
        await Assert.ThrowsAsync<WebSocketException>(() => ended);
        sockets.ForEach(static socket => socket.Dispose());
    }

    [Fact]
    public async Task WebPagesCannotConnect()
    {
        var address = new UriBuilder(Place.Address) { Scheme = "ws", Path = Backend.CloudProtocol.ConnectPath }.Uri;
        using ClientWebSocket page = new();
        // Browsers send this header when a page opens a web socket, which lets the server tell
        // pages from programs.
        page.Options.SetRequestHeader("Origin", "https://page.example");
        // Without this, the socket doesn't keep the status of the refused handshake.
        page.Options.CollectHttpResponseDetails = true;
        await Assert.ThrowsAsync<WebSocketException>(
            () => page.ConnectAsync(address, TestContext.Current.CancellationToken));
        Assert.Equal(HttpStatusCode.Forbidden, page.HttpStatusCode);
    }

    [Fact]
    public async Task OnlyOperatorsPublish()
    {
        var stranger = Open(Options("stranger") with { OperatorKey = "a guess" });
        await Fails(CloudError.PermissionDenied, stranger.Database.Root.Child("v1/users/noa").PublishAsync(1));
        await Fails(CloudError.PermissionDenied, stranger.Configuration.PublishAsync("key", "value"));
        await Fails(
            CloudError.PermissionDenied,
            stranger.Messaging.SendAsync("news", new("for all", null, new Dictionary<string, string>())));
    }

    [Fact]
    public async Task ManySignUpsDoNotDelayALearner()
    {
        const int newcomers = 20;
        // It hashes passwords as slowly as a real one.
        using ServerProcess server = new(Path.Combine(Folder, "process"));
        var learner = Open(Options("learner") with { Location = server.Address });
        await Until(() => learner.IsConnected);
        await learner.Accounts.SignInAnonymouslyAsync();
        var address = new UriBuilder(server.Address) { Scheme = "ws", Path = Backend.CloudProtocol.ConnectPath }.Uri;
        var end = TestContext.Current.CancellationToken;
        var sockets = Enumerable.Range(0, newcomers).Select(static _ => new ClientWebSocket()).ToList();
        await Task.WhenAll(sockets.Select(socket => socket.ConnectAsync(address, end)));
        var answered = 0;
        // The sign-ups are sent before the learner writes, so that the write has to compete with
        // them.
        await Task.WhenAll(sockets.Select((socket, i) => socket.SendAsync(
            Backend.CloudProtocol.EncodeCall(new(nameof(Accounts.CreateUserAsync), CallData.CreateMap(
                ("email", $"pupil{i}@school.example"), ("password", "a long one")), OfflineRule.Fail)
            { Id = 1 }),
            WebSocketMessageType.Text, endOfMessage: true, end)));
        foreach (var socket in sockets)
            HearAsync(socket).LogErrors();
        await learner.Database.Root.Child("line").SetValueAsync("played");
        // On a busy machine, some may have been answered long before.
        Assert.InRange(Volatile.Read(ref answered), 0, newcomers * 3 / 4);
        await Until(() => Volatile.Read(ref answered) == newcomers);
        sockets.ForEach(static socket => socket.Dispose());

        async Task HearAsync(ClientWebSocket socket)
        {
            await socket.ReceiveAsync(new byte[1000], end);
            // The receivers may finish on different threads at the same time, so a plain increment
            // could lose counts.
            Interlocked.Increment(ref answered);
        }
    }

    [Fact]
    public async Task ReadsLongTextsInPages()
    {
        var stranger = await SignedIn("stranger");
        var heap = stranger.Database.Root.Child($"v1/users/{stranger.Accounts.CurrentUser!.Uid}");
        var text = new string('x', 50_000);
        for (var i = 0; i < 36; i++)
            await heap.Child($"{i}").SetValueAsync(text);
        Assert.Equal(36, (await heap.GetValueAsync()).Children.Count(child => text.Equals(child.Value)));
    }

    [Fact]
    public async Task LimitsTheDepthOfNodes()
    {
        var (stranger, learner) = (await SignedIn("stranger"), await SignedIn("learner"));
        var common = stranger.Database.Root.Child("common");
        // The limit counts the path and the value together: 49 names below common and 50 nested
        // maps pass, while one name more fails.
        await Write(49, 50);
        await Fails(CloudError.InvalidArgument, () => Write(300, 1));
        await Fails(CloudError.InvalidArgument, () => Write(50, 50));
        Assert.Single((await learner.Database.Root.Child("common").GetValueAsync()).Children);

        // Wraps the value 1 from the inside out, so below = 2 gives {"b":{"b":1}}.
        Task Write(int above, int below) => common.Child(string.Join('/', Enumerable.Repeat("a", above))).SetValueAsync(
            Enumerable.Range(0, below).Aggregate(
                (object)1, static (value, _) => new Dictionary<string, object> { ["b"] = value }));
    }

    [Fact]
    public async Task SubscribingToADeviceTokenRevealsNoMessages()
    {
        var (stranger, learner) = (await SignedIn("stranger"), await SignedIn("learner"));
        List<string> heard = [];
        stranger.Messaging.MessageReceived += m => Hear($"stranger: {m.Title}");
        learner.Messaging.MessageReceived += m => Hear($"learner: {m.Title}");
        var token = await learner.Messaging.GetTokenAsync();
        // The token is used as a topic name. A message sent to the token must still go to the
        // learner alone.
        await stranger.Messaging.SubscribeAsync(token);
        await stranger.Messaging.SubscribeAsync("news");
        await learner.Messaging.SendAsync(token, new("for you", null, new Dictionary<string, string>()));
        await learner.Messaging.SendAsync("news", new("for all", null, new Dictionary<string, string>()));
        await Until(() => heard.Count >= 2);
        Assert.Equal(["learner: for you", "stranger: for all"], heard.Order());

        void Hear(string message)
        {
            // Two devices report their messages into this list, possibly at the same time.
            lock (heard)
                heard.Add(message);
        }
    }

    /// <summary>A real server runs without the library that normalises texts.</summary>
    [Theory]
    [InlineData("\u212Aim@example.org")]
    [InlineData("ｋｉｍ@example.org")]
    public async Task ARealServerRejectsOtherwiseWrittenLetters(string address)
    {
        using ServerProcess server = new(Path.Combine(Folder, "process"));
        var accounts = Open(Options("a") with { Location = server.Address }).Accounts;
        await Fails(CloudError.InvalidEmail, accounts.CreateUserAsync(new(address, "another one")));
        // Plain letters are accepted, capital included, so the refusal above is due to the special
        // characters.
        await accounts.CreateUserAsync(new("Kim@example.org", "another one"));
    }

    [Fact]
    public async Task NetworkAddressesTakeTurnsOnTheThreads()
    {
        var done = 0;
        var strangers = Enumerable.Range(0, 1000).Select(_ => WorkAsync()).ToList();
        // The learner asks after 1000 tasks of the stranger. In order of arrival nearly all of
        // them would be done first, but at most half may be.
        await FairScheduling.YieldAsync("learner");
        Assert.InRange(Volatile.Read(ref done), 0, 500);
        await Task.WhenAll(strangers);

        async Task WorkAsync()
        {
            await FairScheduling.YieldAsync("stranger");
            Thread.Sleep(1);
            Interlocked.Increment(ref done);
        }
    }

    /// <summary>
    /// Fails while the body is copied, as when a connection breaks in the middle of a request.
    /// </summary>
    private sealed class BrokenBody : MemoryStream
    {
        public override Task CopyToAsync(Stream destination, int bufferSize, CancellationToken cancellationToken) =>
            throw new BadHttpRequestException("Unexpected end of request content.");
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Path.Combine(Folder, "server"));
}
