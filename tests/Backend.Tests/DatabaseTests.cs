/*
 * Checks the database as its callers see it: reading and writing nodes, listening for changes,
 * working offline, merging, transactions and the rules for values and access. Each test signs in
 * one or more devices, which share their data, so what one writes another can read or hear.
 * Listeners are called apart from the writes, so tests collect the events and wait with Until for
 * an expected number before comparing them. The first event of a ValueChanged listener is the
 * current value, null for a missing node, which is why the counts are one higher than the number
 * of changes.
 */
namespace Backend.Tests;

public class DatabaseTests : DevicesTest
{
    [Fact]
    public async Task AReadReturnsAllEarlierWritesOfItsDevice()
    {
        var node = (await SignedIn("a")).Database.Root.Child("years");
        await node.SetValueAsync(Enumerable.Range(0, 6000).ToDictionary(static i => $"event{i}", static i => i));
        for (var i = 1L; i <= 5; i++)
        {
            // The three calls start in this order without waiting for each other. In round 2
            // event0 is -1 and becomes -2: the first read may see either, the last one must see
            // -2.
            var (before, writing, after) = (
                node.GetValueAsync(), node.Child("event0").SetValueAsync(-i), node.Child("event0").GetValueAsync());
            // The page may contain a concurrent write.
            Assert.InRange((long)(await before).Child("event0").Value!, -i, 1 - i);
            Assert.Equal(-i, (await after).Value);
            await writing;
        }
    }

    /// <summary>A server sends the second node as rows, and the last one in several pages.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(1000)]
    [InlineData(9000)]
    public async Task ReadsAndObservesNodesOfAnySize(int count)
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        await node.SetValueAsync(Enumerable.Range(0, count).ToDictionary(static i => $"event{i}", static i => i));
        DataSnapshot? observed = null;
        // The listener is added after the write, so its first event has to bring the whole node,
        // however large.
        node.ValueChanged += e => observed = e.Snapshot;
        Assert.Equal(count, (await node.GetValueAsync()).Children.Count());
        await Until(() => observed is not null);
        Assert.Equal(count, observed!.Children.Count());
    }

    [Fact]
    public async Task KeepsTheTypesOfValues()
    {
        var root = (await SignedIn("a")).Database.Root;
        await root.Child("all").SetValueAsync(new Dictionary<string, object?>
        {
            ["text"] = "a/b\n\0%§", ["one"] = 1.0, ["int"] = 7, ["long"] = long.MaxValue, ["yes"] = true,
            ["none"] = null,
            ["empty"] = new Dictionary<string, object?>(), ["list"] = new object?[] { "x", 2, new[] { 3.5 } },
        });
        var all = await root.Child("all").GetValueAsync();
        // The null and the empty map leave no trace, and the keys come back sorted. 1.0 stays a
        // double next to the whole number 7, and the largest long keeps all its digits.
        Assert.Equal(
            """{"int":7,"list":["x",2,[3.5]],"long":9223372036854775807,"one":1.0,"text":"a/b\n\u0000%§","yes":true}""",
            all.GetRawJsonValue());
        Assert.IsType<double>(all.Child("one").Value);
        Assert.Equal(3.5, all.Child("list/2/0").Value);
        Assert.Equal(["0", "1", "2"], all.Child("list").Children.Select(c => c.Key));
    }

    [Fact]
    public async Task ReadsANodeWithoutSomeOfItsChildren()
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        await node.SetRawJsonValueAsync(
            """{"a":{"big":{"x":1},"big%2f":2,"bigger":[true,0.10000000149011612,"é\n"]},"b":7,"c":"\"\\"}""");
        // Starts reading before the two writes below, whose values must nevertheless be in the
        // result.
        node.ReadAhead(["a/big"]);
        await node.Child("b").SetValueAsync(8);
        await node.Child("a/big/y").SetValueAsync(9);
        var rest = await node.GetCachedValueAsync(["a/big"]);
        // Leaving out a path is an offer, not a duty: the result either lists it as excluded or
        // contains it. Without makes both cases equal for the next comparison.
        Assert.Equal(rest.ExcludedPaths.Count == 0, rest.Child("a/big").Exists);
        // The keys big%2f and bigger begin like the excluded big but are nodes of their own, so
        // they must stay.
        Assert.Equal(
            """{"a":{"big%2f":2,"bigger":[true,0.10000000149011612,"é\n"]},"b":8,"c":"\"\\"}""",
            rest.Without("a/big").GetRawJsonValue());
        Assert.Equal("""{"x":1,"y":9}""", (await node.Child("a/big").GetCachedValueAsync([])).GetRawJsonValue());
        Assert.False((await node.Child("a/none").GetCachedValueAsync([])).Exists);
    }

    /// <summary>Values that were written after the node was read ahead are included. Nothing is read again before it is
    /// requested.</summary>
    [Fact]
    public async Task ReadsANodeThroughAReader()
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        await node.SetRawJsonValueAsync("""{"years":{"b":{"x":"é","y":true},"a":[7,1.5]},"rest":1,"last":{"z":2}}""");
        var rest = await node.GetCachedValueAsync(["years", "last"]);
        // The node has three children. If both paths are left out one remains, and if none is, all
        // three do.
        Assert.Equal(3 - rest.ExcludedPaths.Count, rest.Children.Count());
        var readings = 0;
        Func<INodeReader> lines = () => new LineReader(() => Interlocked.Increment(ref readings));
        node.Child("years").ReadAhead(lines);
        // Waits until the read-ahead has really used its reader. Otherwise the writes might come
        // first and the count below would prove nothing.
        await Until(() => readings == 1);
        await node.Child("years/b/y").SetValueAsync(true);
        await node.Child("years/b/y").SetValueAsync(false);
        Assert.Equal("a= a/0= a/1= b/x=é b/y=", await node.Child("years").ReadCachedAsync(lines));
        // Two writes made the first reading outdated, but only the request caused another: one
        // reading ahead and one for the request.
        Assert.Equal(2, readings);
        Assert.Equal("", await node.Child("none").ReadCachedAsync(lines));
    }

    /// <summary>Reading fails, as on a busy disk.</summary>
    [Fact]
    public async Task RetriesAFailedReadAhead()
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        await node.SetRawJsonValueAsync("""{"years":{"b":"x"}}""");
        await node.GetCachedValueAsync(["years"]);
        var tries = 0;
        Func<INodeReader> lines = () =>
            Interlocked.Increment(ref tries) == 1 ? throw new IOException("Not now.") : new LineReader();
        node.Child("years").ReadAhead(lines);
        // The request gets the error of the read-ahead that it relies on.
        await Assert.ThrowsAsync<IOException>(() => node.Child("years").ReadCachedAsync(lines));
        // The failure is not kept: this request makes a new reader, which succeeds because only
        // the first try throws.
        Assert.Equal("b=x", await node.Child("years").ReadCachedAsync(lines));
    }

    [Fact]
    public async Task WritingReplacesValuesAndScalars()
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        await node.SetRawJsonValueAsync("""{"10":1,"9":2,"b":3,"a":{"x":1}}""");
        // Keys that are numbers come first and are ordered by value, so 9 precedes 10; as text it
        // would be the other way round.
        Assert.Equal(["9", "10", "a", "b"], (await node.GetValueAsync()).Children.Select(c => c.Key));
        // A path may start with a slash and lead below a scalar: a/x was 1 and becomes a map. A
        // null removes the child, and children not mentioned, such as 9 and 10, stay.
        Dictionary<string, object?> update = new() { ["/a/x/deep"] = "d", ["b"] = null, ["ab"] = 1 };
        await node.UpdateChildrenAsync(update);
        var after = await node.GetValueAsync();
        Assert.Equal("""{"9":2,"10":1,"a":{"x":{"deep":"d"}},"ab":1}""", after.GetRawJsonValue());
        await node.SetValueAsync("text");
        Assert.Equal("text", (await node.GetValueAsync()).Value);
        await node.RemoveValueAsync();
        Assert.False((await node.GetValueAsync()).Exists);
    }

    /// <summary>
    /// Keys with forbidden characters, an empty key, numbers that JSON cannot express, an
    /// unsupported type and lists nested too deeply. The deepest one must lead to an error as well,
    /// not to a stack overflow, which would end the whole test run.
    /// </summary>
    public static TheoryData<object> Refused => new(
        new Dictionary<string, object> { ["a.b"] = 1 }, new Dictionary<string, object> { ["a#"] = 1 },
        new Dictionary<string, object> { ["$x"] = 1 }, new Dictionary<string, object> { ["[0]"] = 1 },
        new Dictionary<string, object> { ["a\u0001"] = 1 }, new Dictionary<string, object> { [""] = 1 },
        double.NaN, new[] { float.PositiveInfinity }, TimeSpan.Zero, Nested(253), Nested(100_000));

    /// <summary>
    /// The values are created when the test runs and not while tests are being discovered.
    /// </summary>
    [Theory, MemberData(nameof(Refused), DisableDiscoveryEnumeration = true)]
    public async Task RejectsInvalidValuesWithoutWritingAnything(object bad)
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        await node.SetValueAsync("before");
        // The valid child ok stands in the same update and must not be written either, so the
        // check has to come before the first write.
        await Fails(CloudError.InvalidArgument, () => node.UpdateChildrenAsync(
            new Dictionary<string, object?> { ["ok"] = 1, ["bad"] = bad }));
        // This path names no child, so there is nothing that it could update.
        await Fails(CloudError.InvalidArgument, () => node.UpdateChildrenAsync([new("/", 1)]));
        Assert.Equal("before", (await node.GetValueAsync()).Value);
    }

    [Fact]
    public async Task AListStaysAListUntilItIsEmpty()
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        List<string?> heard = [];
        node.ValueChanged += e => { lock (heard) heard.Add(e.Snapshot!.GetRawJsonValue()); };
        // The last null is dropped, while the first one stays because it holds the place of index
        // 0.
        await node.SetValueAsync(new object?[] { null, "a", "b", null });
        await node.Child("1").RemoveValueAsync();
        await node.Child("3").SetValueAsync("c");
        await node.Child("2").RemoveValueAsync();
        await node.Child("3").RemoveValueAsync();
        // Removing index 3 took the last item and with it the list. A new child 0 therefore makes
        // a map, although its key would suit a list.
        await node.Child("0").SetValueAsync("x");
        await Until(() => heard.Count == 7);
        Assert.Equal(
            [
                null, """[null,"a","b"]""", """[null,null,"b"]""", """[null,null,"b","c"]""",
                """[null,null,null,"c"]""", null, """{"0":"x"}""",
            ],
            heard);
        Assert.Equal(heard[^1], (await node.GetValueAsync()).GetRawJsonValue());
    }

    [Fact]
    public async Task ListenersReceiveTheValueAndEveryChange()
    {
        var (a, b) = ((await SignedIn("a")).Database.Root, (await SignedIn("b")).Database.Root);
        await a.Child("list/x").SetValueAsync(1);
        List<string?> values = [], children = [];
        b.Child("list").ValueChanged += e => { lock (values) values.Add(e.Snapshot!.GetRawJsonValue()); };
        b.Child("list").ChildAdded += e => { lock (children) children.Add(e.Snapshot!.Key); };
        await Until(() => children.Count == 1);
        await a.Child("list/y").SetValueAsync(2);
        await Until(() => values.Count == 2);
        await b.Child("list/x").SetValueAsync(3);
        // Writing the same value again raises no event, and neither does the write elsewhere. The
        // three writes by b thus add one value.
        await b.Child("list/x").SetValueAsync(3);
        await b.Child("elsewhere").SetValueAsync(3);
        await Until(() => values.Count == 3);
        Assert.Equal(["""{"x":1}""", """{"x":1,"y":2}""", """{"x":3,"y":2}"""], values);
        // The new value of x is a change and not an addition, so ChildAdded stays silent.
        Assert.Equal(["x", "y"], children);
    }

    [Fact]
    public async Task ReportsTheWritesOfAnotherDeviceInOrder()
    {
        var (a, b) = ((await SignedIn("a")).Database.Root.Child("n"), (await SignedIn("b")).Database.Root.Child("n"));
        List<object?> heard = [];
        b.ValueChanged += e => { lock (heard) heard.Add(e.Snapshot!.Value); };
        await Until(() => heard.Count == 1);
        // The writes start in order but do not wait for each other. The listener must get all 200,
        // neither merged nor swapped, after the initial null.
        await Task.WhenAll(Enumerable.Range(1, 200).Select(i => a.SetValueAsync(i)));
        await Until(() => heard.Count == 201);
        Assert.Equal([null, .. Enumerable.Range(1, 200).Select(i => (object?)(long)i)], heard);
    }

    [Fact]
    public async Task ListenersReceiveTheStoredValueAfterRandomWrites()
    {
        // A fixed seed repeats the same writes in each run, so a failure can be reproduced.
        Random random = new(7);
        var root = (await SignedIn("a")).Database.Root.Child("n");
        string? heard = null;
        root.ValueChanged += e => heard = e.Snapshot!.GetRawJsonValue();
        for (var i = 0; i < 400; i++)
        {
            // One to four steps with only three names make the paths overlap, so writes often hit
            // a parent or a child of an earlier one.
            var path = string.Join('/', Enumerable.Range(0, random.Next(1, 5)).Select(_ => random.Next(3)));
            var value = Any(3);
            var before = heard;
            await root.Child(path).SetRawJsonValueAsync(value);
            var stored = (await root.GetValueAsync()).GetRawJsonValue();
            // A write that changes nothing raises no event, so events cannot be counted here. The
            // loop waits until the heard value equals the stored one, for at most 10,000 short
            // delays.
            for (var wait = 0; heard != stored && wait < 10_000; wait++)
                await Task.Delay(1);
            Assert.True(stored == heard, $"{path} = {value} after {before}: {stored} is stored, {heard} was heard");
        }

        // Makes random JSON. At depth 0 only the three scalars are possible, which ends the
        // recursion; above it lists are twice as likely as maps, because they get both 4 and 5.
        string Any(int depth) => random.Next(depth == 0 ? 3 : 6) switch
        {
            0 => "null",
            1 => "1.0",
            2 => "\"x\"",
            3 => $"{{\"0\":{Any(depth - 1)},\"k\":{Any(depth - 1)}}}",
            _ => $"[{Any(depth - 1)},{Any(depth - 1)},{Any(depth - 1)}]",
        };
    }

    [Fact]
    public async Task ChangingASnapshotDoesNotAffectTheStoredValue()
    {
        var node = (await SignedIn("a")).Database.Root.Child("n");
        List<string?> heard = [];
        node.ValueChanged += e =>
        {
            // Empties the map that the event handed out. Neither the text of this snapshot nor the
            // next event may lose a child by it.
            if (e.Snapshot!.Value is IDictionary<string, object> map)
                map.Clear();
            lock (heard)
                heard.Add(e.Snapshot.GetRawJsonValue());
        };
        await node.SetRawJsonValueAsync("""{"a":{"b":1}}""");
        await node.Child("c").SetValueAsync(2);
        await Until(() => heard.Count == 3);
        Assert.Equal([null, """{"a":{"b":1}}""", """{"a":{"b":1},"c":2}"""], heard);
    }

    [Fact]
    public async Task ADeviceReceivesTheCurrentValueAfterALongDisconnection()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        List<object?> heard = [];
        b.Database.Root.Child("n").ValueChanged += e => { lock (heard) heard.Add(e.Snapshot!.Value); };
        await Until(() => heard.Count == 1);
        b.SimulatesOffline = true;
        // Lets running work end first, so that none of the writes below still reaches b.
        await b.SettleAsync();
        await Task.WhenAll(Enumerable.Range(1, 1100).Select(i => a.Database.Root.Child("n").SetValueAsync(i)));
        b.SimulatesOffline = false;
        await Until(() => heard.Count == 2);
        // The 1100 writes arrive as one event with the last value, unlike those a connected device
        // receives.
        Assert.Equal(1100L, heard[1]);
    }

    [Fact]
    public async Task ARemovedListenerReceivesNoMoreEvents()
    {
        var root = (await SignedIn("a")).Database.Root;
        var heard = 0;
        void Hear(DatabaseEvent _) => Interlocked.Increment(ref heard);
        // Removing a listener that was not added does nothing. The removal further down uses a
        // reference fetched anew, so listeners must belong to the node and not to the reference
        // object.
        root.Child("n").ValueChanged -= Hear;
        root.Child("n").ValueChanged += Hear;
        await Until(() => heard == 1);
        root.Child("n").ValueChanged -= Hear;
        await root.Child("n").SetValueAsync(1);
        // The read gives an event of the write time to arrive before the count is checked.
        await root.Child("n").GetValueAsync();
        Assert.Equal(1, heard);
    }

    [Fact]
    public async Task OfflineWritesAreVisibleAtOnceAndSentLater()
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        List<string?> heard = [];
        a.Database.Root.Child("n").ValueChanged += e => { lock (heard) heard.Add(e.Snapshot!.GetRawJsonValue()); };
        await Until(() => heard.Count == 1);
        a.SimulatesOffline = true;
        var write = a.Database.Root.Child("n/x").SetValueAsync(5);
        var read = a.Database.Root.Child("n").GetValueAsync();
        await Until(() => heard.Count == 2);
        Assert.Equal("""{"x":5}""", heard[1]);
        // The listener has already heard the new value, but both calls wait for the connection,
        // and b sees nothing yet.
        Assert.False(write.IsCompleted || read.IsCompleted);
        Assert.False((await b.Database.Root.Child("n").GetValueAsync()).Exists);

        a.SimulatesOffline = false;
        await write;
        Assert.Equal("""{"x":5}""", (await read).GetRawJsonValue());
        Assert.Equal(5L, (await b.Database.Root.Child("n/x").GetValueAsync()).Value);
        // The server's confirmation brings the value that the listener already knows, so there is
        // no third event.
        Assert.Equal(2, heard.Count);
    }

    /// <summary>
    /// Both devices change count and each removes and adds a key. Additions and removals of both
    /// survive, but there can be only one count: that of the device named in claim, even if its
    /// merge did not arrive last.
    /// </summary>
    [Theory]
    [InlineData("b", """{"count":9,"map":{"kept":1,"new a":1,"new b":1}}""")]
    [InlineData("a", """{"count":5,"map":{"kept":1,"new a":1,"new b":1}}""")]
    public async Task MergingOfflineChangesKeepsTheChangesOfOthers(string holder, string expected)
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        const string start = """{"count":1,"map":{"gone a":1,"gone b":1,"kept":1}}""";
        await a.Database.Root.Child("n").SetRawJsonValueAsync(start);
        await a.Database.Root.Child("claim").SetValueAsync(holder);
        a.SimulatesOffline = true;
        await a.SettleAsync();
        var late = Merge(a, start, """{"count":5,"map":{"gone b":1,"kept":1,"new a":1}}""");
        await Merge(b, start, """{"count":9,"map":{"gone a":1,"kept":1,"new b":1}}""");
        a.SimulatesOffline = false;
        await late;
        Assert.Equal(expected, (await b.Database.Root.Child("n").GetValueAsync()).GetRawJsonValue());
    }

    /// <summary>
    /// Each device changes the entry that the other removes. If b holds the claim, its changed
    /// entry stays whole and the songs that a added to the removed one are dropped. If a holds it,
    /// its removal wins as well, but its songs cannot revive the entry that b has already removed,
    /// so nothing is left.
    /// </summary>
    [Theory]
    [InlineData("b", """{"changed b":{"name":"new","songs":[1]}}""")]
    [InlineData("a", null)]
    public async Task MergingKeepsNoPartOfARemovedEntry(string holder, string? expected)
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        const string start = """{"changed a":{"name":"old"},"changed b":{"name":"old","songs":[1]}}""";
        await a.Database.Root.Child("n").SetRawJsonValueAsync(start);
        await a.Database.Root.Child("claim").SetValueAsync(holder);
        a.SimulatesOffline = true;
        await a.SettleAsync();
        var late = Merge(a, start, """{"changed a":{"name":"old","songs":[2]}}""");
        await Merge(b, start, """{"changed b":{"name":"new","songs":[1]}}""");
        a.SimulatesOffline = false;
        await late;
        Assert.Equal(expected, (await b.Database.Root.Child("n").GetValueAsync()).GetRawJsonValue());
    }

    /// <summary>
    /// An item stays removed if either device removed it, and items added by either are kept. The
    /// holder's list gives the order: b has b, x and gets a appended; a has gone, x, a, loses gone
    /// and gets b appended.
    /// </summary>
    [Theory]
    [InlineData("b", """{"name":"n"}""", """{"chords":{"F":1},"name":"n","songs":["a"]}""")]
    [InlineData("b", """{"name":"n","songs":["b","x"]}""", """{"chords":{"F":1},"name":"n","songs":["b","x","a"]}""")]
    [InlineData("a", """{"name":"n","songs":["b","x"]}""", """{"chords":{"F":1},"name":"n","songs":["x","a","b"]}""")]
    public async Task MergingKeepsItemsAddedToAList(
        string holder, string others, string expected)
    {
        var (a, b) = (await SignedIn("a"), await SignedIn("b"));
        const string start = """{"p":{"name":"n","songs":["gone","x"],"chords":{"C":1}}}""";
        await a.Database.Root.Child("n").SetRawJsonValueAsync(start);
        await a.Database.Root.Child("claim").SetValueAsync(holder);
        a.SimulatesOffline = true;
        await a.SettleAsync();
        var late = Merge(a, start, """{"p":{"name":"n","songs":["gone","x","a"],"chords":{"C":1,"F":1}}}""");
        await Merge(b, start, $$"""{"p":{{others}}}""");
        a.SimulatesOffline = false;
        await late;
        Assert.Equal(expected, (await b.Database.Root.Child("n/p").GetValueAsync()).GetRawJsonValue());
    }

    [Fact]
    public async Task ConditionalWritesRevealNothingAboutNodesOfOthers()
    {
        var cloud = await SignedIn("a");
        // The node n itself may be written. The write is refused because its condition concerns a
        // map of another user, and its success or failure would tell something about that map.
        NodeChange change = new(["n"], null, 1L, ContainingMap: ["users", "somebody", "friends"]);
        var call = CallData.CreateMap(("writes", NodeChange.ToData([change])), ("claimNode", "claim"));
        await Fails(
            CloudError.PermissionDenied,
            cloud.Run(null, () => cloud.CallAsync(OfflineRule.Wait, "default/merge", call)));
        // The same holds for a condition that compares a foreign node with a guessed value.
        await Fails(
            CloudError.PermissionDenied,
            cloud.Database.Root.UpdateChildrenAsync([new("n", 1)], "users/somebody/stars", "a guess"));
    }

    /// <summary>
    /// Merges as the given device: known is the state from which it started, value the one it
    /// wants. The name of its folder, a or b, is compared with the content of claim to settle
    /// conflicts.
    /// </summary>
    private static Task Merge(Cloud cloud, string known, string value) =>
        cloud.Database.Root.Child("n").MergeValueAsync(
            JsonNode.Parse(known), JsonNode.Parse(value), cloud.Database.Root.Child("claim"),
            Path.GetFileName(cloud.Options.DeviceFolder));

    [Fact]
    public async Task RevertsARejectedOfflineWrite()
    {
        var cloud = await SignedIn("a");
        // Clients may not write here, but offline nobody can refuse yet. The listener therefore
        // hears 5 first and null again once the write has been rejected.
        var node = cloud.Workflows.Root.Child("flows/n");
        List<object?> heard = [];
        node.ValueChanged += e => { lock (heard) heard.Add(e.Snapshot!.Value); };
        await Until(() => heard.Count == 1);
        cloud.SimulatesOffline = true;
        var write = node.SetValueAsync(5);
        await Until(() => heard.Count == 2);
        cloud.SimulatesOffline = false;
        await Fails(CloudError.PermissionDenied, write);
        await Until(() => heard.Count == 3);
        Assert.Equal([null, 5L, null], heard);
    }

    [Fact]
    public async Task TheInterceptorCanFailAndDelayCalls()
    {
        var cloud = await SignedIn("a");
        var node = cloud.Database.Root.Child("n");
        TaskCompletionSource held = new();
        // The returned task decides about the call: a failed one makes it fail, an unfinished one
        // holds it back, and null lets it pass.
        cloud.Interceptor = call => call switch
        {
            "read n" => Task.FromException(new CloudException(CloudError.Network, "Broken by a test.")),
            "write n" => held.Task,
            _ => null,
        };
        await Fails(CloudError.Network, node.GetValueAsync());
        var write = node.SetValueAsync(1);
        // Returns although the write is still held, so the next line shows that the write is
        // really waiting and not merely slow.
        await cloud.SettleAsync();
        Assert.False(write.IsCompleted);
        held.SetResult();
        await write;
    }

    [Fact]
    public async Task ConcurrentTransactionsLoseNoUpdate()
    {
        List<DatabaseReference> counters = [];
        foreach (var device in new[] { "a", "b", "c" })
            counters.Add((await SignedIn(device)).Database.Root.Child("count"));

        // Three devices with 30 increments each make 90. Two transactions that both started from
        // the same number would leave the sum lower. The first one finds no value and starts from
        // 0.
        await Task.WhenAll(counters.SelectMany(c => Enumerable.Range(0, 30).Select(
            _ => c.RunTransaction(v => TransactionResult.Success((long)(v ?? 0L) + 1)))));
        Assert.Equal(90L, (await counters[0].GetValueAsync()).Value);
        await Fails(CloudError.Aborted, counters[0].RunTransaction(_ => TransactionResult.Abort()));
    }

    [Fact]
    public async Task ImportedValuesOnlyFillGaps()
    {
        var cloud = await SignedIn("a");
        var here = cloud.Database.Root.Child("here");
        await here.SetRawJsonValueAsync(
            """{"a":{"x":1},"a-b":2,"b0":3,"events":{"e7":{"own":true},"e9":5},"list":["own"]}""");
        var events = Enumerable.Range(0, 120).ToDictionary(
            static i => $"e{i}", static i => new Dictionary<string, object> { ["i"] = i });
        Dictionary<string, object> brought = new()
        {
            ["a"] = new Dictionary<string, object> { ["x"] = 9, ["y"] = 8 }, ["a-b"] = 9, ["a-c"] = 7,
            ["b"] = new Dictionary<string, object> { ["z"] = 6 }, ["list"] = new[] { "theirs", "more" },
            ["events"] = events,
        };
        await cloud.Run(null, () => cloud.CallAsync(
            OfflineRule.Wait, "default/add", CallData.CreateMap(("path", "here"), ("value", Tree.Normalise(brought)))));

        var now = await here.GetValueAsync();
        // Maps are filled child by child, so a keeps x and gains y. A list counts as one value:
        // the own one stays as it is and does not get the item more.
        Assert.Equal(
            """{"a":{"x":1,"y":8},"a-b":2,"a-c":7,"b":{"z":6},"b0":3,"list":["own"]}""",
            now.Without("events").GetRawJsonValue());
        Assert.Equal(120, now.Child("events").Children.Count());
        Assert.Equal(
            ["""{"i":7,"own":true}""", "5", """{"i":119}"""],
            new[] { "e7", "e9", "e119" }.Select(name => now.Child("events/" + name).GetRawJsonValue()));
    }

    [Fact]
    public async Task RaisesEventsOnTheOpeningContextOutsideOfCalls()
    {
        QueuedContext frame = new();
        // The cloud is opened within this context, so its events are queued there until Run is
        // called.
        using var cloud = await frame.Invoke(() => Cloud.OpenAsync(Options("a")));
        List<string> heard = [];
        cloud.Accounts.StateChanged += () => heard.Add("signed in");
        await cloud.Accounts.SignInAnonymouslyAsync();
        cloud.Database.Root.Child("n").ValueChanged += e => heard.Add($"value {e.Snapshot!.Value}");
        await cloud.Database.Root.Child("n").SetValueAsync(1);
        // The awaited calls have finished, yet no handler has run in the middle of them.
        Assert.Empty(heard);
        frame.Run();
        // The first value is missing because the node did not exist when the listener was added,
        // although the write followed at once.
        Assert.Equal(["signed in", "value ", "value 1"], heard);
    }

    [Fact]
    public void FindsANodeByItsAddress()
    {
        var cloud = Open("a");
        var root = cloud.Database.Root;
        // The names contain a space, a percent sign and the literal text %2e. Escaping too little
        // or decoding twice would lead to another node. The root has no path at all and must be
        // found too.
        foreach (var node in new[] { root.Child("a b/%ü§/%2e"), cloud.Workflows.Root.Child("x"), root })
            Assert.Equal(node, cloud.FromUrl(node.Url));
        // Equal paths in the two databases are different nodes, so the address must tell them
        // apart.
        Assert.NotEqual(cloud.Database.Root.Child("x"), cloud.Workflows.Root.Child("x"));
        Assert.Throws<CloudException>(() => cloud.FromUrl("https://elsewhere.example/x"));
    }

    /// <summary>
    /// Returns depth lists around the number 1, so a depth of 3 gives [[[1]]]. It needs a loop,
    /// because recursion would itself overflow the stack at a depth of 100,000.
    /// </summary>
    private static object Nested(int depth)
    {
        List<object> inner = [1];
        for (var i = 1; i < depth; i++)
            inner = [inner];
        return inner;
    }
}
