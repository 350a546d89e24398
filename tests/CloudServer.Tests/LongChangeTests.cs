using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public class LongChangeTests : DevicesTest
{
    private Caller _device = null!;

    private CloudCore Core => ((RunningServer)Place).Core;

    private string Own => $"v1/users/{_device.Uid}/heap";

    [Fact]
    public async Task WhatIsMadeInPartsIsMadeOnceAndByNobodyWhoMayNotMakeAllOfIt()
    {
        await Begin();
        var heap = Heap(25_000);
        await Write(1, heap);
        Assert.True(Tree.Same(heap, await Read()));
        await Write(2, 7L);
        Assert.Equal(7L, await Read());

        // Its answer was lost, and the device comes again with it.
        await Write(1, heap);
        Assert.Equal(7L, await Read());
        await Fails(CloudError.PermissionDenied, Write(3, heap, "v1/users/somebody else"));
        Assert.Equal(7L, await Read());
        await Fails(CloudError.InvalidArgument, Write(4, Heap(35_000)));
        Assert.Equal(7L, await Read());
    }

    /// <summary>The server doesn't know yet that the first connection is over.</summary>
    [Fact]
    public async Task WhoeverComesAgainInTheMidstOfItLosesNothing()
    {
        await Begin();
        var heap = Heap(25_000);
        var first = Write(1, heap);
        while (await Core.RunAsync(() => Core.Store.Number("SELECT COUNT(*) FROM maps")) < 1800
            && !first.IsCompleted)
        {
        }

        _device = new(_device.Outbox)
        {
            Address = _device.Address, Token = _device.Token, Journal = _device.Journal, User = _device.User,
        };
        await Task.WhenAll(first, Write(1, heap));
        Assert.True(Tree.Same(heap, await Read()));
    }

    [Fact]
    public async Task AMonthWithoutANetworkArrivesInParts()
    {
        await Begin();
        await Write(1, Heap(100));
        var (known, value) = (Heap(100), Heap(1000));
        await Ask("merge", 2, CallData.Of(
            ("writes", NodeChange.ToData(NodeChange.Between(Own.Split('/'), known, value))),
            ("claimNode", $"v1/users/{_device.Uid}/claim"), ("claim", "")));
        Assert.True(Tree.Same(value, await Read()));
    }

    /// <summary>As when many workflows go on in one step.</summary>
    [Fact]
    public async Task ManyNodesChangeOnlyIfOneIsAsItsWriterKnowsIt()
    {
        await Begin();
        await Replace(1, known: null, step: 1);
        await Replace(2, known: 1L, step: 2);
        // Its answer was lost.
        await Replace(2, known: 1L, step: 2);
        await Fails(CloudError.PermissionDenied, Replace(3, known: 2L, step: 3, "v1/users/somebody else"));
        var refused = await Replace(4, known: 1L, step: 4);
        Assert.Equal(2L, new CallData(refused)["present"]);
        var all = await Read();
        Assert.Equal(101, Tree.Children(all).Count());
        Assert.All(Tree.Children(all), static node => Assert.Equal(2L, node.Value));

        Task<object?> Replace(long number, object? known, long step, params string[] elsewhere) =>
            Ask("replace", number, CallData.Of(
                ("path", $"{Own}/step"), ("known", known), ("writes", NodeWrite.ToData(
                [
                    new($"{Own}/step".Split('/'), step),
                    .. elsewhere.Select(path => new NodeWrite(path.Split('/'), step)),
                    .. Enumerable.Range(0, 100).Select(i => new NodeWrite([.. Own.Split('/'), $"n{i}"], step)),
                ]))));
    }

    [Fact]
    public async Task YearsAreNotLookedAtForASingleChange()
    {
        await Begin();
        await Write(1, Heap(25_000));
        List<NodeChange> changes = [.. Enumerable.Repeat(new NodeChange(Own.Split('/'), 1L, 2L), 60)];
        await Fails(CloudError.InvalidArgument, Ask("merge", 2, CallData.Of(
            ("writes", NodeChange.ToData(changes)), ("claimNode", $"v1/users/{_device.Uid}/claim"), ("claim", ""))));
        await Fails(CloudError.InvalidArgument, Ask("replace", 3, CallData.Of(
            ("path", Own), ("known", 1L), ("value", 2L))));
    }

    [Fact]
    public async Task WhoeverLeavesYearsBehindLeavesNothing()
    {
        await Begin();
        await Write(1, Heap(25_000));
        var uid = _device.Uid!;
        await Ask(nameof(Accounts.DeleteAsync));
        Assert.Equal(0, await Core.RunAsync(() => Core.Store.Number(
            "SELECT COUNT(*) FROM maps WHERE instr(path, $1) > 0", uid)));
        Assert.Equal(0, await Core.RunAsync(() => Core.Store.Number(
            "SELECT COUNT(*) FROM commits WHERE instr(writes, $1) > 0", $"{uid}/heap")));
    }

    protected override CloudPlace Prepare() => new RunningServer(Path.Combine(Folder, "server"));

    private async Task Begin()
    {
        Open("a");
        _device = new(new Outbox(Path.Combine(Folder, "outbox"))) { Address = "10.0.0.1", Token = "a", Journal = "a" };
        await Ask(nameof(Accounts.SignInAnonymouslyAsync));
    }

    private static object Heap(int values) => Tree.Normalise(Enumerable.Range(0, values).GroupBy(static i => i / 10)
        .ToDictionary(static ten => $"{ten.Key}", static ten => (object?)ten.ToDictionary(
            static i => $"n{i}", static i => (object?)i)))!;

    private Task<object?> Write(long number, object value, params string[] elsewhere) => Ask(
        "write", number, CallData.Of(("writes", NodeWrite.ToData(
            [new(Own.Split('/'), value), .. elsewhere.Select(static path => new NodeWrite(path.Split('/'), 1L))]))));

    private Task<object?> Read() => Core.RunAsync(() => Core.Nodes.Read(CloudCore.DefaultTree, Own.Split('/')));

    private Task<object?> Ask(string what, long number, object data) =>
        Ask($"{CloudCore.DefaultTree}/{what}", new CallData(data, number, number));

    private async Task<object?> Ask(string name, CallData call = default) =>
        await await Core.RunAsync(() => Core.AnswerAsync(_device, name, call));
}

public sealed class LongChangesOnPostgres : LongChangeTests
{
    protected override CloudPlace Prepare() => RunningServer.OnPostgres(Path.Combine(Folder, "server"));
}
