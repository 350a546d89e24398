/*
 * Checks how a server treats changes of thousands of nodes: long ones that can be split arrive in
 * full, the others are refused and leave the old value as it was. The first test goes through a
 * device's database references. The others run Begin first, which signs in a hand-made caller, and
 * then send numbered calls through Ask straight to the dispatcher, so nothing on the device splits
 * or repeats them. Results are read from the server's own nodes through Core, and the class at the
 * end repeats the tests on PostgreSQL.
 */
using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public class LongChangeTests : DevicesTest
{
    /// <summary>
    /// Set by Begin. Own and Ask depend on it, so a test that uses them has to await Begin first.
    /// </summary>
    private Caller _device = null!;

    private CloudCore Core => ((RunningServer)Place).Core;

    /// <summary>
    /// Built anew at each use, because the uid is known only after the sign-in in Begin.
    /// </summary>
    private string Own => $"v1/users/{_device.Uid}/heap";

    /// <summary>Also covers a program that ends before it has sent anything.</summary>
    [Fact]
    public async Task ALongValueArrivesInFullAndReplacesTheOldOne()
    {
        var device = await SignedIn("a");
        var uid = device.Accounts.CurrentUser!.Uid;
        // Neither a long text nor a list can be split.
        Dictionary<string, object> texts =
            new() { ["a"] = new string('x', 40_000), ["b"] = new[] { new string('y', 40_000) } };
        await Heap().SetValueAsync(texts);
        Assert.True(Tree.AreEqual(Tree.Normalise(texts), (await Heap().GetValueAsync()).Value));
        await Heap().SetValueAsync(Values(25_000));
        // From here on nothing is sent, so the next two changes have to survive the closing of the
        // device.
        device.SimulatesOffline = true;
        var later = Heap().SetValueAsync(Values(12_000));
        // Has to follow the write of the whole heap, which would otherwise replace "new" as well.
        var merged = Heap().Child("new").MergeValueAsync(null, Values(12_000), Heap().Child("claim"), "");
        Close(device);
        // Neither task has ended, so what arrives later comes from what the device has kept.
        Assert.False(later.IsCompleted || merged.IsCompleted);

        device = Open("a");
        await Until(() => device.IsConnected);
        await device.SettleAsync();
        var all = (SortedDictionary<string, object>)(await Heap().GetValueAsync()).Value!;
        Assert.True(Tree.AreEqual(Values(12_000), all["new"]));
        // Without "new", just the 1,200 maps of the offline write may be left; a rest of the
        // earlier 25,000 values would make the comparison fail.
        Assert.True(all.Remove("new") && Tree.AreEqual(Values(12_000), all));
        // A single number takes the place of the whole map, and is read back as a long.
        await Heap().SetValueAsync(7);
        Assert.Equal(7L, (await Heap().GetValueAsync()).Value);

        DatabaseReference Heap() => device.Database.Root.Child($"v1/users/{uid}/heap");
    }

    [Fact]
    public async Task RejectsCallsThatAreTooLong()
    {
        await Begin();
        // Gives the heap a known value, which shows afterwards that the refused call changed
        // nothing.
        await Write(1, 7L);
        await Fails(CloudError.InvalidArgument, Write(2, Values(10_000)));
        Assert.Equal(7L, await Read());
    }

    /// <summary>For each write, the rows above it are searched, read and written again.</summary>
    [Theory]
    [InlineData(80, 1)]
    [InlineData(1, 50_000)]
    public async Task RejectsManyShortWritesInDeepOrLongMaps(int depth, int textLength)
    {
        // A depth of 80 gives 80 nested maps named "a", which makes the search long. A depth of 1
        // with 50,000 letters makes the row itself long.
        await Begin();
        string[] names = [.. Enumerable.Repeat("a", depth)];
        await Write(1, "a", new string('x', textLength), times: 1);
        // The indexes run from 0 to 500, and the last one is even, so an accepted call would leave
        // "b" behind. The single child found below is therefore proof of the refusal.
        await Fails(CloudError.InvalidArgument, Write(2, "b", 1L, times: 501));
        Assert.Single(Tree.Children(Tree.At(await Read(), names)));

        // Removes the value after each time, so that the next one belongs to the long row again.
        Task<object?> Write(long call, string name, object value, int times) => Ask("write", call, CallData.CreateMap(
            ("writes", NodeWrite.ToData(Enumerable.Range(0, times).Select(
                i => new NodeWrite([.. Own.Split('/'), .. names, name], i % 2 == 0 ? value : null))))));
    }

    /// <summary>Each row to which a value is added is read, and written again.</summary>
    [Fact]
    public async Task RejectsShortValuesForTooManyRows()
    {
        await Begin();
        // Each of these texts gets a row of its own.
        await Core.RunAsync(() => Core.Commit(() => Core.Database.Store([new(Own.Split('/'), Map("", 'x', 700))])));
        // In text order "n0000a" comes between "n0000" and "n0001", so these 1,000 short values
        // are spread over the rows of all 1,000 long texts.
        await Fails(CloudError.InvalidArgument, Ask("add", 1, Add(Map("a", 'y', 1))));
        Assert.Equal(1000, Tree.Children(await Read()).Count());
        // Half as many values concern half as many rows, which is accepted: 1,000 old and 500 new
        // children make 1,500.
        await Ask("add", 2, Add(Map("a", 'y', 1, count: 500)));
        Assert.Equal(1500, Tree.Children(await Read()).Count());

        object Add(object value) => CallData.CreateMap(("path", Own), ("value", value));

        // Four digits make the order of the names the order of the numbers, and the suffix puts a
        // new name directly behind the old one with the same number.
        static object Map(string suffix, char letter, int length, int count = 1000) =>
            Tree.Normalise(Enumerable.Range(0, count).ToDictionary(
                i => $"n{i:d4}{suffix}", object? (_) => new string(letter, length)))!;
    }

    /// <summary>The server removes a large old value in batches, before it writes the new one.</summary>
    [Fact]
    public async Task ARefusedWriteLeavesTheOldValueWhole()
    {
        await Begin();
        await WriteAll(Values(25_000));
        // These 10,000 values are too many for one call. If the refusal came after the first batch
        // of removals, some of the 25,000 old values would be missing below.
        await Fails(CloudError.InvalidArgument, Write(1, Values(10_000)));
        Assert.True(Tree.AreEqual(Values(25_000), await Read()));
    }

    /// <summary>Each of the nodes is small enough to be removed at once, but not all of them.</summary>
    [Fact]
    public async Task ManyNodesAreRemovedInBatchesOrNotAtAll()
    {
        await Begin();
        string[] names = [.. Enumerable.Range(0, 12).Select(static i => $"n{i}")];
        // Stores 12 times 9,000 values directly through Core, without a call whose length would be
        // checked.
        await Core.RunAsync(() => Core.Commit(() => Core.Database.Store(
            [new(Own.Split('/'), Tree.Normalise(names.ToDictionary(static name => name, static _ => Values(9000))))])));
        var removals = NodeWrite.ToData(names.Select(name => new NodeWrite([.. Own.Split('/'), name], null)));
        // A conditional write can't be split.
        await Fails(
            CloudError.InvalidArgument, Ask("replace", 1, CallData.CreateMap(("path", "none"), ("writes", removals))));
        // The refused call may not have removed even the first nodes.
        Assert.Equal(12, Tree.Children(await Read()).Count());
        // Not awaited yet, so that the loop can run other work while the removal goes on.
        var removed = Ask("write", 2, CallData.CreateMap(("writes", removals)));
        var turns = 0;
        // Each pass waits until Core has run a trivial action. Such actions get their turn only
        // between the batches, so the number of passes shows that the removal lets others in.
        for (; !removed.IsCompleted; turns++)
            await Core.RunAsync(static () => true);
        // Brings up an error of the removal, which the loop would take for its end.
        await removed;
        Assert.Null(await Read());
        Assert.True(turns > 5);
    }

    /// <summary>Many workflows can advance in one step.</summary>
    [Fact]
    public async Task ReplacesNodesOnlyIfTheExpectedValueMatches()
    {
        await Begin();
        // A known value of null stands for a node that doesn't exist yet.
        await Replace(1, known: null, step: 1);
        await Replace(2, known: 1L, step: 2);
        // The call is repeated because its response was lost.
        await Replace(2, known: 1L, step: 2);
        // The known value 2 is right, so only the path of another user can be the reason for the
        // refusal.
        await Fails(CloudError.PermissionDenied, Replace(3, known: 2L, step: 3, "v1/users/somebody else"));
        // A wrong known value is no error: the answer holds the present value, and step 4 isn't
        // written.
        var refused = await Replace(4, known: 1L, step: 4);
        Assert.Equal(2L, new CallData(refused)["present"]);
        var all = await Read();
        // The 100 numbered nodes and "step" make 101. If all of them hold 2, no part of steps 3
        // and 4 was written.
        Assert.Equal(101, Tree.Children(all).Count());
        Assert.All(Tree.Children(all), static node => Assert.Equal(2L, node.Value));

        Task<object?> Replace(long number, object? known, long step, params string[] elsewhere) =>
            Ask("replace", number, CallData.CreateMap(
                ("path", $"{Own}/step"), ("known", known), ("writes", NodeWrite.ToData(
                [
                    new($"{Own}/step".Split('/'), step),
                    .. elsewhere.Select(path => new NodeWrite(path.Split('/'), step)),
                    .. Enumerable.Range(0, 100).Select(i => new NodeWrite([.. Own.Split('/'), $"n{i}"], step)),
                ]))));
    }

    /// <summary>
    /// The calls are short, but to compare the heap the server would have to read it: 60 changes of
    /// a heap with 25,000 values come to 1,500,000 values.
    /// </summary>
    [Fact]
    public async Task RejectsChangesThatWouldReadTooMuch()
    {
        await Begin();
        await WriteAll(Values(25_000));
        List<NodeChange> changes = [.. Enumerable.Repeat(new NodeChange(Own.Split('/'), 1L, 2L), 60)];
        await Fails(CloudError.InvalidArgument, Ask("merge", 2, CallData.CreateMap(
            ("writes", NodeChange.ToData(changes)), ("claimNode", $"v1/users/{_device.Uid}/claim"), ("claim", ""))));
        await Fails(CloudError.InvalidArgument, Ask("replace", 3, CallData.CreateMap(
            ("path", Own), ("known", 1L), ("value", 2L))));
    }

    /// <summary>
    /// Fills the heap and queues 70 tasks, then searches the tables themselves for the uid, since
    /// rows left behind might not show up in a read of the nodes.
    /// </summary>
    [Fact]
    public async Task DeletingAnAccountRemovesAllItsRows()
    {
        await Begin();
        await WriteAll(Values(25_000));
        var uid = _device.Uid!;
        // The date is far in the future, so that the tasks are still queued when the account is
        // deleted.
        var task = CallData.CreateMap(("uid", uid), ("date", "2099-01-01"));
        await Ask("write", 0, CallData.CreateMap(("writes", NodeWrite.ToData(
            Enumerable.Range(0, 70).Select(i => new NodeWrite([NodeNames.TaskQueue, $"{i}"], task))))));
        await Ask(nameof(Accounts.DeleteAsync));
        // Counts can't be negative, so a sum of 0 means that each of the three is 0. The uid is
        // searched in the path and the value together, which also finds it inside stored values.
        Assert.Equal(0, await Core.RunAsync(() => Core.Store.QueryNumber(
            """
            SELECT (SELECT COUNT(*) FROM maps WHERE instr(path || value, $1) > 0)
                + (SELECT COUNT(*) FROM revisions WHERE owner = $1) + (SELECT COUNT(*) FROM tasks WHERE uid = $1)
            """, uid)));
        Assert.Equal(0, await Core.RunAsync(() => Core.Store.QueryNumber(
            "SELECT COUNT(*) FROM commits WHERE instr(writes, $1) > 0", $"{uid}/heap")));
    }

    protected override TestCloudLocation Prepare() => new RunningServer(Path.Combine(Folder, "server"));

    /// <summary>
    /// Opens a device to have a running server behind Core, then signs in a separate caller with
    /// its own outbox. The calls of the tests come from that caller.
    /// </summary>
    private async Task Begin()
    {
        Open("a");
        _device = new(new Outbox(Path.Combine(Folder, "outbox")))
        {
            NetworkAddress = "10.0.0.1", DeviceToken = "a", JournalId = "a",
        };
        await Ask(nameof(Accounts.SignInAnonymouslyAsync));
    }

    /// <summary>
    /// Puts ten numbers into each inner map, so that the value can be split between maps: 23
    /// becomes "n23" in the map "2", and 25,000 values give 2,500 maps.
    /// </summary>
    private static object Values(int values) => Tree.Normalise(Enumerable.Range(0, values).GroupBy(static i => i / 10)
        .ToDictionary(static ten => $"{ten.Key}", static ten => (object?)ten.ToDictionary(
            static i => $"n{i}", static i => (object?)i)))!;

    /// <summary>
    /// Sends the whole value in one call, however long it is, so that the server's limits apply to
    /// it.
    /// </summary>
    private Task<object?> Write(long number, object value, params string[] elsewhere) => Ask(
        "write", number, CallData.CreateMap(("writes", NodeWrite.ToData(
            [new(Own.Split('/'), value), .. elsewhere.Select(static path => new NodeWrite(path.Split('/'), 1L))]))));

    /// <summary>
    /// Splits the value and awaits each piece before the next. The pieces share the number 0 and
    /// still all take effect, unlike a repeated call with a number of its own.
    /// </summary>
    private async Task WriteAll(object value)
    {
        foreach (var some in NodeChunks.Split([new NodeWrite(Own.Split('/'), value)]))
            await Ask("write", 0, CallData.CreateMap(("writes", NodeWrite.ToData(some))));
    }

    private Task<object?> Read() => Core.RunAsync(() => Core.Nodes.Read(NodeNames.DefaultTree, Own.Split('/')));

    private Task<object?> Ask(string what, long number, object data) =>
        Ask($"{NodeNames.DefaultTree}/{what}", new CallData(data, number, number));

    /// <summary>
    /// The first await ends when Core has started the call and handed back its task, the second
    /// when the answer is there or the call has failed.
    /// </summary>
    private async Task<object?> Ask(string name, CallData call = default) =>
        await await Core.RunAsync(() => Core.Dispatcher.AnswerAsync(_device, name, call));
}

public sealed class LongChangesOnPostgres : LongChangeTests
{
    protected override TestCloudLocation Prepare() => RunningServer.OnPostgres(Path.Combine(Folder, "server"));
}
