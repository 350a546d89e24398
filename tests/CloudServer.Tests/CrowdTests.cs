/*
 * Puts a server's cloud under load from simulated callers, and checks the order of notifications,
 * the fairness between callers, and the quotas. From makes a caller with an address and a device
 * token, and Ask sends a call for it and waits for the answer. Functions given to RunAsync run as
 * one turn on the cloud's thread, so calls that are queued inside one are all waiting before the
 * first of them runs. Tests of quotas shrink the limits in the options, and some move the clock by
 * hand.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class CrowdTests : CallersTest
{
    [Fact]
    public async Task ThousandsOfListenersReceiveAllChangesInOrder()
    {
        using var cloud = Begin(DefaultOptions);
        var writer = From("10.0.0.1");
        await Ask(cloud, writer, nameof(Accounts.SignInAnonymouslyAsync));
        var path = $"v1/users/{writer.Uid}/line";
        List<List<object?>> heard = [];
        for (var i = 0; i < 2500; i++)
        {
            List<object?> own = [];
            heard.Add(own);
            // Spreads the 2500 listeners over 200 addresses, 12 or 13 on each.
            var device = From($"10.0.1.{i % 200}");
            // With the writer's user, the listener may read the writer's own node without an
            // account for itself.
            device.User = writer.User;
            // A notification of missed changes is noted as a single null. Others add the value of
            // each write they carry, so the list is the same whether changes arrive singly or
            // several at once.
            device.EventSent += (what, news) => own.AddRange(what == Notifications.Missed
                ? [null] : Tree.Children(new CallData(news)["writes"]).Select(static w => Tree.At(w.Value, ["value"])));
            await Ask(cloud, device, "default/listen", ("id", 1L), ("path", path));
        }

        // The first three writes are awaited one by one, and 4 to 8 are then started together. The
        // listeners have to hear 1 to 8 in exactly this order all the same.
        for (var i = 1L; i <= 3; i++)
            await Write(i);
        // Many events are sent at the same time.
        await Task.WhenAll(Enumerable.Range(4, 5).Select(static i => (long)i).Select(Write));
        // Waits only for the listener that subscribed last, so the check of the others relies on
        // their being notified no later.
        await Until(() => heard[^1].Count == 8);
        Assert.All(
            heard, static own => Assert.Equal(Enumerable.Range(1, 8).Select(static i => (object?)(long)i), own));

        Task<object?> Write(long value) => Ask(
            cloud, writer, "default/write", ("writes", NodeWrite.ToData([new(NodePath.Split(path), value)])));

        // More is written than can be sent before the last listeners are notified.
        await cloud.RunAsync(() =>
        {
            // The 4 is committed in the usual way, but the 5 goes straight to the nodes without a
            // commit. Only OnCommitsMissed tells the listeners about it, and since all of this is
            // one turn, no other call comes in between.
            cloud.Commit(() => cloud.Database.Store([new(NodePath.Split(path), 4L)]));
            cloud.Nodes.Write(cloud.Database.Name, new(NodePath.Split(path), 5L));
            cloud.Database.OnCommitsMissed();
            return true;
        });
        // No count can be awaited here, since a list may or may not contain the 4 before its null.
        // A few settled rounds let the notifications go out, and only the last entry is checked.
        for (var i = 0; i < 3; i++)
            await Ask(cloud, writer, "settle");
        // Each listener reads the latest value, and gets no older one after it.
        Assert.All(heard, static own => Assert.Null(own[^1]));
    }

    /// <summary>Otherwise a stranger with thousands of connections could fill the server's memory.</summary>
    [Theory]
    [InlineData(1, 100, true)]
    [InlineData(50, 60_000, false)]
    public async Task ListenersReadLongChangesThemselvesAndThoseTheyHaveNotReceived(
        int listeners, int length, bool isBehind)
    {
        using var cloud = Begin(DefaultOptions);
        var writer = From("10.0.0.1");
        await Ask(cloud, writer, nameof(Accounts.SignInAnonymouslyAsync));
        var path = $"v1/users/{writer.Uid}/line";
        List<string> heard = [];
        var devices = Enumerable.Range(0, listeners).Select(i => From("10.0.0.2", $"{i}")).ToList();
        foreach (var device in devices)
        {
            device.User = writer.User;
            // The lambda reads the parameter itself, so the assignment further down changes the
            // answer for all devices at once.
            device.IsBehind = () => isBehind;
            device.EventSent += (what, _) => heard.Add(what);
            await Ask(cloud, device, "default/listen", ("id", 1L), ("path", path));
        }

        // Either reason is enough to send no content: one listener that is behind, though the text
        // has 100 characters, or 50 that keep up, for which 60,000 characters each would make 3
        // million. The second write adds no event, because nobody has read the node since the
        // first notification.
        await Write(new string('x', length));
        await Write("short");
        Assert.Equal(Enumerable.Repeat(Notifications.Missed, listeners), heard);

        // Once it has read the node again, a device gets the next change.
        isBehind = false;
        // Only the first device reads the node again, under the id of its subscription. The next
        // write therefore adds a single event, and the other devices, which still have to read,
        // get none.
        await Ask(cloud, devices[0], "default/page", ("id", 1L), ("path", path));
        await Write("shorter");
        Assert.Equal([Notifications.Changed], heard[listeners..]);

        Task<object?> Write(string text) => Ask(
            cloud, writer, "default/write", ("writes", NodeWrite.ToData([new(NodePath.Split(path), text)])));
    }

    [Theory]
    [InlineData(nameof(Accounts.SignInAnonymouslyAsync))]
    [InlineData(nameof(Accounts.CreateUserAsync))]
    public async Task NewcomersTakeTurnsWithANeighbourWhoCreatesAccountsWithoutEnd(string call)
    {
        SteppedTime time = new();
        using var cloud = Begin(
            DefaultOptions with { MaxDailyBytesOfAccount = 5_000_000, ComputersPerAddress = 1, Time = time });
        var (neighbour, newcomer) = (From("10.0.0.1", "neighbour"), From("10.0.0.1", "newcomer"));
        var made = 0;
        // Uses up the daily quota of the address by counting accounts without creating them. The
        // limit of 100,000 only ends the loop if the quota never runs out, and the range checked
        // below would then fail.
        await cloud.RunAsync(() =>
        {
            for (; cloud.DiskQuota.HasLeftForAccount(neighbour) && made < 100_000; made++)
                cloud.DiskQuota.CountAccount(neighbour);
            return true;
        });
        Assert.InRange(made, 1000, 10_000);
        // The neighbour queues two calls before the newcomer's one. In order of arrival, the
        // newcomer would come third.
        var first = SignIn(neighbour);
        var second = SignIn(neighbour);
        var own = SignIn(newcomer);
        // Another address has its own quota, so this call is answered while the three others wait.
        await SignIn(From("10.0.0.2"));
        Assert.False(first.IsCompleted || own.IsCompleted);
        // One account in 17 seconds.
        time.Now += TimeSpan.FromSeconds(20);
        await first;
        // After 40 seconds there is room for two accounts, as a third would need 51. The first
        // went to the neighbour, so the second has to go to the newcomer, although the neighbour's
        // other call is older.
        time.Now += TimeSpan.FromSeconds(20);
        await own;
        Assert.False(second.IsCompleted);
        // A waiting call must end with an error when its caller disconnects, and not stay pending
        // for good.
        await cloud.RunAsync(() =>
        {
            cloud.Disconnect(neighbour);
            return true;
        });
        await Assert.ThrowsAnyAsync<CloudException>(() => second);

        // Each call has a new address, so no account is refused because it exists already. Both
        // kinds of call get the same arguments.
        Task<object?> SignIn(Caller caller) =>
            Ask(cloud, caller, call, ("email", $"{Guid.NewGuid()}@example.org"), ("password", "four strings"));
    }

    [Fact]
    public async Task NewAccountsLeaveTheDailyQuotaOfOthersAtTheirAddress()
    {
        SteppedTime time = new();
        using var cloud = Begin(
            DefaultOptions with { MaxDailyBytesOfAccount = 5_000_000, ComputersPerAddress = 1, Time = time });
        var learner = await SignedIn("learner");
        // After two days, the learner's account no longer counts as new at its address.
        time.Now += TimeSpan.FromDays(2);
        // The new accounts share the 5 MB of their address: two writes make 4.4 MB, and a third
        // would make 6.6 MB. The learner's write still passes, since it isn't counted with them.
        await Write(await SignedIn("first"));
        await Write(await SignedIn("second"));
        var third = await SignedIn("third");
        await Assert.ThrowsAsync<RetryLaterException>(() => Write(third));
        await Write(learner);

        async Task<Caller> SignedIn(string device)
        {
            var caller = From("10.0.0.1", device);
            await Ask(cloud, caller, nameof(Accounts.SignInAnonymouslyAsync));
            return caller;
        }

        // 2.2 MB, since the length counts twice.
        Task<object?> Write(Caller caller) => cloud.Dispatcher.AnswerAsync(
            caller, "default/write",
            new(
                CallData.CreateMap(("writes", NodeWrite.ToData([new(["v1", "users", caller.Uid!, "n"], 1L)]))),
                length: 1_100_000));
    }

    /// <summary>Each node has few listeners, but a single write changes all of them.</summary>
    [Theory]
    [InlineData(1500)]
    [InlineData(6000)]
    public async Task AWriteAboveManyListenersLetsOthersInBetween(int listeners)
    {
        using var cloud = Begin(DefaultOptions);
        var writer = From("10.0.0.1");
        await Ask(cloud, writer, nameof(Accounts.SignInAnonymouslyAsync));
        var own = $"v1/users/{writer.Uid}";
        // A set, so that a device notified twice isn't counted twice.
        HashSet<Caller> heard = [];
        for (var i = 0; i < listeners; i++)
        {
            var device = From($"10.0.1.{i % 200}");
            device.User = writer.User;
            device.EventSent += (_, _) => heard.Add(device);
            await Ask(cloud, device, "default/listen", ("id", 1L), ("path", $"{own}/{i}"));
        }

        // The count is taken in the same turn as the commit. Some listeners must have been
        // notified by then, but at most 1000, so with 6000 of them at least 5000 are left for
        // later turns.
        Assert.InRange(
            await cloud.RunAsync(() =>
            {
                cloud.Commit(() => cloud.Database.Store([new(NodePath.Split(own), null)]));
                return heard.Count;
            }),
            1, 1000);
        await Until(() => heard.Count == listeners);
    }

    /// <summary>The device would repeat a postponed record, and be disconnected each time.</summary>
    [Fact]
    public async Task DropsARecordThatWouldExceedTheDailyQuota()
    {
        using var cloud = Begin(DefaultOptions with { MaxDailyBytesOfAccount = 2_000_000 });
        // Its length counts twice, which makes 2.2 MB and exceeds the limit of 2 MB.
        CallData record = new(CallData.CreateMap(("name", "x")), number: 1, length: 1_100_000);
        // The call has to end without an error, so that the device takes the record as done and
        // doesn't send it again.
        await cloud.Dispatcher.AnswerAsync(From("10.0.0.1"), RecordStore.AddCallName, record);
        Assert.Equal(0, await cloud.RunAsync(() => cloud.Store.QueryNumber(
            "SELECT (SELECT COUNT(*) FROM records) + (SELECT COUNT(*) FROM done)")));
    }

    [Fact]
    public async Task LimitsTheLengthAndNumberOfSubscriptions()
    {
        using var cloud = Begin(DefaultOptions);
        var stranger = From("10.0.0.1");
        await Ask(cloud, stranger, nameof(Accounts.SignInAnonymouslyAsync));
        var own = $"v1/users/{stranger.Uid}";
        await Fails(CloudError.InvalidArgument, Listen(0, own + string.Concat(Enumerable.Repeat("/a", 100_000))));
        var count = 0;
        // Subscribes to one node after another until the first refusal, so count is the number of
        // accepted ones. Without a limit the loop ends at 1000, and the range below fails.
        while (count < 1000 && await Xunit.Record.ExceptionAsync(() => Listen(count + 1, $"{own}/{count}")) is null)
            count++;
        Assert.InRange(count, 50, 200);
        cloud.Disconnect(stranger);

        Task<object?> Listen(int id, string path) => Ask(
            cloud, stranger, "default/listen", ("id", (long)id), ("path", path));
    }

    [Fact]
    public async Task ARejectedWriteDoesNotAffectOthersInItsBatch()
    {
        using var cloud = Begin(DefaultOptions);
        var (learner, stranger) = (From("10.0.0.1"), From("10.0.0.2"));
        await Ask(cloud, learner, nameof(Accounts.SignInAnonymouslyAsync));
        await Ask(cloud, stranger, nameof(Accounts.SignInAnonymouslyAsync));
        var own = $"v1/users/{learner.Uid}/line";
        // All calls are queued before the first one runs.
        var answers = await cloud.RunAsync(() => Enumerable.Range(0, 60).Select(i => cloud.Dispatcher.AnswerAsync(
            i % 3 == 0 ? learner : stranger, "default/write",
            new(CallData.CreateMap(
                ("writes", NodeWrite.ToData([new(NodePath.Split($"{own}/{i}"), (long)i)])))))).ToList());
        // Each answer is checked by itself: the 20 calls of the learner succeed, and the 40 in
        // which the stranger writes to the learner's node are refused.
        for (var i = 0; i < answers.Count; i++)
        {
            if (i % 3 == 0)
                await answers[i];
            else
                await Fails(CloudError.PermissionDenied, answers[i]);
        }

        // The remaining values are 0, 3, 6 and so on up to 57. They are expected in the order of
        // numbers; sorted as text, 12 would come before 3.
        var line = await Ask(cloud, learner, "default/read", ("path", own));
        Assert.Equal(
            Enumerable.Range(0, 20).Select(static i => (object)(3L * i)),
            Tree.Children(line).Select(static entry => entry.Value));
    }

    [Fact]
    public async Task AFailedChangeLeavesNothingInTheCommitOfOthers()
    {
        using var cloud = Begin(DefaultOptions);
        // The node is stored before the exception is thrown, so a failing call leaves a change
        // that has to be undone without touching its neighbours. Of the numbers 1 to 40, the 20
        // even ones succeed.
        cloud.Calls.AddChange("change", (_, call) =>
        {
            cloud.Database.Store([new(["n", $"{call.CallNumber}"], 1L)]);
            return call.CallNumber % 2 == 0 ? null : throw new CloudException(CloudError.Unknown, "It fails halfway.");
        });
        // All calls are queued before the first one runs.
        var answers = await cloud.RunAsync(() => Enumerable.Range(1, 40).Select(
            i => cloud.Dispatcher.AnswerAsync(From($"10.0.0.{i}"), "change", new(null, number: i))).ToList());
        // WhenAll throws only after all 40 calls have ended, so the counts below are final.
        await Assert.ThrowsAsync<CloudException>(() => Task.WhenAll(answers));
        // The numbers of completed calls would keep a failed one from being repeated.
        Assert.Equal((20, 20L), await cloud.RunAsync(() => (
            Tree.Children(cloud.Database.Read(["n"])).Count(),
            cloud.Store.QueryNumber("SELECT COUNT(*) FROM done"))));
    }

    [Fact]
    public async Task NoChangeOvertakesAnEarlierOneThatHasToWait()
    {
        using var cloud = Begin(DefaultOptions with { MaxDailyBytesOfAccount = 2_000_000 });
        var learner = From("10.0.0.1");
        await Ask(cloud, learner, nameof(Accounts.SignInAnonymouslyAsync));
        // Both are queued before the first one runs, which exceeds the daily quota.
        var (earlier, later) = await cloud.RunAsync(() => (Write(1, length: 1_100_000), Write(2, length: 100)));
        await Assert.ThrowsAsync<RetryLaterException>(() => earlier);
        // The next turn of the cloud's thread is over after the second one.
        for (var i = 0; i < 2; i++)
            await cloud.RunAsync(() => cloud.Now);
        // The second write would fit into the quota by itself, but must neither run nor fail while
        // the first one has to be repeated.
        Assert.False(later.IsCompleted);

        Task<object?> Write(long number, int length) => cloud.Dispatcher.AnswerAsync(learner, "default/write", new(
            CallData.CreateMap(("writes", NodeWrite.ToData([new(["n"], number)]))), number, length: length));
    }

    [Fact]
    public async Task AnswersOthersBetweenManyChangesOfOneDevice()
    {
        using var cloud = Begin(DefaultOptions);
        // Two devices share the address "school". The third has no token of its own and gets "at
        // elsewhere", which is the name expected below.
        var (stranger, neighbour, learner) = (From("school", "a"), From("school", "b"), From("elsewhere"));
        List<string> done = [];
        cloud.Calls.AddChange("change", (caller, _) =>
        {
            done.Add(caller.DeviceToken);
            // Longer than the time limit for two calls.
            Thread.Sleep(20);
            return null;
        });
        cloud.Calls.Add("look", (caller, _) =>
        {
            done.Add($"{caller.DeviceToken} looks");
            return null;
        });
        // The first await yields the task made by WhenAll, and the second one waits for the calls.
        // WhenAll runs the query inside the turn, so the calls are queued in the order listed.
        await await cloud.RunAsync(() => Task.WhenAll(
            from call in new[]
            {
                (stranger, "change"), (stranger, "change"), (stranger, "change"), (stranger, "look"),
                (stranger, "change"), (neighbour, "change"), (learner, "change"), (learner, "look"),
            }
            select cloud.Dispatcher.AnswerAsync(call.Item1, call.Item2, default)));
        // The calls of each device run in order, and none may come after the stranger's second call.
        Assert.Equal(["a", "a", "a", "a looks", "a"], done.Where(static what => what is "a" or "a looks"));
        Assert.Equal(["at elsewhere", "at elsewhere looks"], done.Where(static what => what.Contains("else")));
        // The learner comes second, although six calls from the other address were queued before.
        Assert.Equal(["a", "at elsewhere"], done[..2]);
        // The neighbour shares its address with the stranger and may come after the learner, but
        // not after all calls of the stranger.
        Assert.InRange(done.IndexOf("b"), 2, 4);
    }

    [Fact]
    public async Task AnswersADeviceBetweenManyRequestsWithoutAConnection()
    {
        using var cloud = Begin(DefaultOptions);
        var learner = From("10.0.0.1");
        var confirmed = 0;
        // All of them are queued before the first one runs.
        var (confirming, answer) = await cloud.RunAsync(() => (
            Enumerable.Range(0, 500).Select(async _ =>
            {
                await Fails(CloudError.PermissionDenied, cloud.Accounts.ConfirmAsync("a guess", "10.0.0.2"));
                // The continuations may run on several threads at once, so a plain increment could
                // lose some.
                Interlocked.Increment(ref confirmed);
            }).ToList(),
            cloud.Dispatcher.AnswerAsync(learner, nameof(Accounts.SignInAnonymouslyAsync), default)));
        await answer;
        // At least 100 of the 500 requests must still be open when the device has its answer,
        // although all of them were queued before it.
        Assert.InRange(Volatile.Read(ref confirmed), 0, 400);
        await Task.WhenAll(confirming);
    }

    /// <summary>Another server has ended the sessions, like after a change of the password.</summary>
    [Fact]
    public async Task RetriesANotificationThatCouldNotBeRead()
    {
        using var cloud = Begin(DefaultOptions);
        var learner = From("10.0.0.1");
        await Ask(cloud, learner, nameof(Accounts.SignInAnonymouslyAsync));
        var devices = Enumerable.Range(0, 50).Select(i => From($"10.0.1.{i}")).ToList();
        var uid = learner.Uid!;
        // The devices share the learner's session, and have to be connected for the server to
        // notify them.
        foreach (var device in devices)
        {
            (device.User, device.SessionCode) = (learner.User, learner.SessionCode);
            await cloud.RunAsync(() =>
            {
                cloud.Connect(device);
                return true;
            });
        }

        await cloud.RunAsync(() =>
        {
            // Deleting the codes ends the sessions, and renaming the table makes any query for
            // them fail. The commit then announces a change of this user at a moment when the
            // server can't look up the sessions.
            cloud.Store.Execute("DELETE FROM codes");
            cloud.Store.Execute("ALTER TABLE codes RENAME TO away");
            return cloud.Commit(() =>
            {
                cloud.Commits.Add(AccountStore.CommitTopic, [new([uid], null)]);
                return true;
            });
        });
        // The table is back, but nothing is committed again, so only a retry of the failed
        // notification can log the devices out.
        await cloud.RunAsync(() => cloud.Store.Execute("ALTER TABLE away RENAME TO codes"));
        await Until(() =>
        {
            Ask(cloud, learner, "settle").Wait();
            return devices.TrueForAll(static device => device.User is null);
        });
    }
}
