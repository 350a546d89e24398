/*
 * Checks a NodeStore against a tree in memory, and the copy that a device keeps in a NodeCache
 * against that store. Random writes from CreateWrite go to both sides, and JsonOf turns the
 * results into text to compare. In the tests with devices, nodes are written and logged in one
 * transaction; CatchUp then plays the device, asking Revisions page by page and handing each page
 * to the cache. Other tests pin down limits, batches, interrupted copies and damaged rows.
 * OpenStore is virtual, so a subclass can run the tests on another store.
 */
namespace Backend.Tests;

public class NodeStoreTests : DevicesTest
{
    /// <summary>Names in the order of databases, which compare their bytes.</summary>
    private static readonly string[] Names =
        ["a", "a-b", "a!", "b", "0", "1", "2", "10", "é", "\uFFFD", "\U0001F3B8", new('n', 300)];

    /// <summary>
    /// The fixed seed repeats the same writes in each run. xUnit makes a new instance for each
    /// test, so no test shifts the numbers of another.
    /// </summary>
    private readonly Random _random = new(7);

    [Fact]
    public void StoresRandomWritesLikeAnInMemoryTree()
    {
        using var store = OpenStore();
        NodeStore nodes = new(store);
        object? expected = null;
        for (var i = 0; i < 500; i++)
        {
            var write = CreateWrite();
            // A third of the rounds write a batch of four, half (2/3 * 3/4) write one node, and a
            // sixth (2/3 * 1/4) only add what is missing.
            if (_random.Next(3) == 0)
            {
                // As a server does: it looks at all nodes before it writes them.
                List<NodeWrite> writes = [CreateWrite(), write, CreateWrite(), write];
                nodes.RunLimited(1_000_000, () =>
                {
                    // False says that the writes can follow without another batch. One write is in
                    // the list twice, so repeated paths must do no harm.
                    Assert.False(nodes.RemoveBatch("default", writes.ConvertAll(static w => w.Path)));
                    writes.ForEach(each => nodes.Write("default", each));
                    return true;
                });
                expected = Tree.Apply(expected, [], writes);
            }
            else if (_random.Next(4) > 0)
            {
                nodes.Write("default", write);
                expected = Tree.Apply(expected, [], [write]);
            }
            else
            {
                // AddMissing returns the writes it made, so the tree in memory gets just what the
                // store took.
                expected = Tree.Apply(expected, [], nodes.AddMissing("default", write));
            }

            Assert.Equal(Tree.At(expected, write.Path) is not null, nodes.Has("default", write.Path));
            Check(write.Path);
            // The check above can't notice damage beside the written path; this one compares
            // everything.
            if (i % 10 == 0)
                Check([]);
        }

        Assert.False(nodes.Has("workflow", []));

        void Check(string[] path)
        {
            var json = JsonOf(Tree.At(expected, path));
            Assert.Equal(json, JsonOf(nodes.Read("default", path)));
            if (!nodes.IsMap("default", path))
                return;
            RowTreeBuilder rows = new();
            // An empty string asks for the first page. A page without "after" is the last, as the
            // cast then yields null and ends the loop.
            for (var after = ""; after is not null;)
            {
                var page = nodes.ReadPage("default", path, after);
                rows.Add(page["rows"]);
                after = page.GetValueOrDefault("after") as string;
            }

            Assert.Equal(json, JsonOf(rows.Value));
        }
    }

    [Fact]
    public void ReadsASparseListAsAMap()
    {
        using var store = OpenStore();
        NodeStore nodes = new(store);
        // With a gap of 5, 100 items fill 496 places and stay a list; with a gap of 700 they would
        // fill 69,301 and are read as a map.
        foreach (var gap in new[] { 5, 700 })
        {
            nodes.Write("default", new([$"{gap}"], new List<object?> { 0L }));
            for (var i = 1; i < 100; i++)
                nodes.Write("default", new([$"{gap}", $"{i * gap}"], (long)i));
        }

        // One of them is still stored as a list.
        Assert.Equal(99L, Assert.IsType<List<object?>>(nodes.Read("default", ["5"]))[495]);
        Assert.Equal(99L, Assert.IsType<SortedDictionary<string, object>>(nodes.Read("default", ["700"]))["69300"]);
    }

    /// <summary>Both stores are also written to, so the same map may be split into different rows.</summary>
    [Fact]
    public void ACacheThatAppliesChangesEqualsTheStore()
    {
        using var store = OpenStore();
        using Backend.SqliteStore file = new(Path.Combine(Folder, "device.db"));
        var (log, revisions, nodes) = CreateNodes(store);
        store.Write(() =>
        {
            revisions.BeginHistory();
            return true;
        });
        NodeCache kept = new(file);
        // "noa-lee" starts with "noa", so its changes would get into a cache that compares paths
        // without regard to where a name ends.
        string[] own = ["v1", "users", "noa"], somebodyElses = ["v1", "users", "noa-lee"];
        var pages = 0;
        CatchUp();
        for (var i = 0; i < 300; i++)
        {
            for (var writes = _random.Next(4); writes > 0; writes--)
            {
                var write = CreateWrite();
                write = write with { Path = [.. _random.Next(9) == 0 ? somebodyElses : own, .. write.Path] };
                store.Write(() =>
                {
                    nodes.Write("default", write);
                    log.Add("default", [write]);
                    return true;
                });
                // About half of the writes reach the cache at once, as if the device had made
                // them. The others arrive only through CatchUp.
                if (_random.Next(2) == 0)
                    kept.OnWritten("default", [write]);
            }

            // A new history begins, as after a backup was restored.
            if (i % 100 == 99)
                store.Execute("UPDATE histories SET name = 'another'");
            // The first argument is computed before CatchUp changes the cache. CatchUp must return
            // true exactly when the two differed, so a new history with the same content doesn't
            // count as a change.
            Assert.Equal(JsonOf(kept.Read("default", own)) != JsonOf(nodes.Read("default", own)), CatchUp());
            Assert.Equal(JsonOf(nodes.Read("default", own)), JsonOf(kept.Read("default", own)));
            pages = 0;
            Assert.False(CatchUp());
            Assert.Equal(1, pages);
        }

        bool CatchUp() => NodeStoreTests.CatchUp(kept, own, revisions, nodes, ref pages);
    }

    /// <summary>Others wait while they are read.</summary>
    [Fact]
    public void LongTextsBesideANodeAreNotReadOrCount()
    {
        using var store = OpenStore();
        NodeStore nodes = new(store);
        var text = new string('x', 40_000);
        string[] deep = [.. Enumerable.Repeat("b", 30)];
        // Puts a text beside the path at each of its 30 levels, 1,200,000 characters in all, and
        // nothing at the path itself.
        for (var i = 0; i < deep.Length; i++)
            nodes.Write("default", new([.. deep[..i], "a"], text));
        Assert.Null(nodes.RunLimited(200, () => nodes.Read("default", deep)));

        var names = Enumerable.Range(10, 30).Select(static i => $"n{i}").ToList();
        foreach (var name in names)
            nodes.Write("default", new(["texts", name], text));
        NodeWrite known = new(["texts"], Tree.Normalise(names.ToDictionary(static name => name, static _ => 1)));
        // Here the texts are the very nodes asked about, so the limit is exceeded. Without a limit
        // the same call succeeds and adds nothing, because all 30 names exist.
        Assert.Throws<CloudException>(() => nodes.RunLimited(500, () => nodes.AddMissing("default", known)));
        Assert.Empty(nodes.AddMissing("default", known));
    }

    [Fact]
    public void AValueIsTransferredWithoutTheLongTextBesideIt()
    {
        using var store = OpenStore();
        var (log, revisions, nodes) = CreateNodes(store);
        string[] own = ["v1", "users", "noa"];
        store.Write(() =>
        {
            revisions.BeginHistory();
            return true;
        });
        // Kept between both calls, so the second transfer continues where the first ended. If it
        // sent the text again, it would exceed 40,000 characters.
        CallData page = default;
        Assert.InRange(TransferAfter("a", new string('x', 40_000)), 40_000, 41_000);
        Assert.InRange(TransferAfter("b", 7L), 5, 100);

        int TransferAfter(string name, object value)
        {
            store.Write(() =>
            {
                nodes.Write("default", new([.. own, name], value));
                log.Add("default", [new([.. own, name], value)]);
                return true;
            });
            var length = 0;
            do
            {
                page = new(revisions.Read("noa", "default", own, page));
                length += page.GetText("rows").Length;
            }
            while (page["isLast"] is null);
            return length;
        }
    }

    [Fact]
    public void ManySmallNodesAreRemovedInFewBatches()
    {
        using var store = OpenStore();
        NodeStore nodes = new(store);
        List<string[]> paths = [.. Enumerable.Range(0, 2500).Select(static i => (string[])["n", $"{i}"])];
        foreach (var path in paths)
            nodes.Write("default", new(path, Tree.Normalise(new Dictionary<string, object> { ["a"] = 1 })));
        // Two calls return true and the third false, with 500 of 2500 nodes left. So false means
        // that no further batch is needed, not that nothing remains.
        Assert.True(nodes.RemoveBatch("default", paths));
        Assert.True(nodes.RemoveBatch("default", paths));
        Assert.False(nodes.RemoveBatch("default", paths));
        Assert.Equal(500, nodes.Count("default", ["n"], max: 10_000));
    }

    /// <summary>Large maps are removed in several batches.</summary>
    [Fact]
    public void ADeviceThatAsksWhileALargeMapIsRemovedGetsTheRest()
    {
        using var store = OpenStore();
        using Backend.SqliteStore file = new(Path.Combine(Folder, "device.db"));
        var (log, revisions, nodes) = CreateNodes(store);
        string[] own = ["v1", "users", "noa"];
        store.Write(() =>
        {
            revisions.BeginHistory();
            NodeWrite write = new([.. own, "songs"], Tree.Normalise(
                Enumerable.Range(0, 8000).ToDictionary(static i => $"song{i}", static _ => new string('x', 100))));
            nodes.Write("default", write);
            log.Add("default", [write]);
            // Removes one batch in the same transaction and leaves the rest, so the device first
            // asks when part of the logged map is already gone.
            return nodes.RemoveBatch("default", [write.Path]);
        });
        var pages = 0;
        NodeCache device = new(file);
        CatchUp(device, own, revisions, nodes, ref pages);
        Assert.True(pages > 1);
        Assert.Equal(JsonOf(nodes.Read("default", own)), JsonOf(device.Read("default", own)));
    }

    /// <summary>The revisions of removed maps stay, so an account may have any number of them.</summary>
    [Fact]
    public void ADeviceFindsChangesBehindManyOthersOfTheSameUser()
    {
        using var store = OpenStore();
        using Backend.SqliteStore file = new(Path.Combine(Folder, "device.db"));
        var (log, revisions, nodes) = CreateNodes(store);
        string[] own = ["v1", "users", "noa", "songs"];
        store.Write(() =>
        {
            revisions.BeginHistory();
            // These paths get revisions but no rows. They are marked before the write, so the
            // device has to get past them to reach its own change.
            revisions.MarkWritten(Enumerable.Range(0, 12_000).Select(static i => $"default/v1/users/noa/old/{i}/"));
            NodeWrite write = new(own, Tree.Normalise(new Dictionary<string, int> { ["one"] = 1 }));
            nodes.Write("default", write);
            log.Add("default", [write]);
            return true;
        });
        var pages = 0;
        NodeCache device = new(file);
        Assert.True(CatchUp(device, own, revisions, nodes, ref pages));
        Assert.Equal(3, pages);
        Assert.Equal("""{"one":1}""", JsonOf(device.Read("default", own)));
    }

    /// <summary>The program may end while a new computer fetches the first copy.</summary>
    [Fact]
    public void AnInterruptedFirstCopyLeavesNothingBehind()
    {
        using var store = OpenStore();
        using Backend.SqliteStore file = new(Path.Combine(Folder, "device.db"));
        var (log, revisions, nodes) = CreateNodes(store);
        string[] own = ["v1", "users", "noa"];
        Write(Tree.Normalise(Enumerable.Range(0, 1200).ToDictionary(
            static i => $"song{i}", static _ => new string('x', 100))), isFirst: true);
        NodeCache device = new(file);
        CallData page = new(revisions.Read("noa", "default", own, default));
        Assert.Null(page["isLast"]);
        // Stores only the first of several pages, with the same blank node from which CatchUp
        // starts when the device knows nothing.
        device.StorePage("default", new(own), page, []);
        // Replaces all songs, so any left over from the first page would show in the final
        // comparison.
        Write(Tree.Normalise(new Dictionary<string, int> { ["songs"] = 0 }), isFirst: false);

        var pages = 0;
        CatchUp(device, own, revisions, nodes, ref pages);
        Assert.Equal("""{"songs":0}""", JsonOf(device.Read("default", own)));

        void Write(object? value, bool isFirst) => store.Write(() =>
        {
            if (isFirst)
                revisions.BeginHistory();
            nodes.Write("default", new(own, value));
            log.Add("default", [new(own, value)]);
            return true;
        });
    }

    /// <summary>The damaged file and its copy have split a map at different positions.</summary>
    [Fact]
    public void ARemovedValueStaysRemovedAfterMergingRows()
    {
        using var store = OpenStore();
        NodeStore nodes = new(store);
        nodes.Write("default", new(["n"], Tree.Normalise(
            Enumerable.Range(0, 300).ToDictionary(static i => $"event{i:000}", static i => i))));
        store.Execute("DELETE FROM maps WHERE path = 'default/n/'");
        // This row holds event299 too, with the value 1, while a later row still has 299. The
        // merge must keep the later row's value.
        store.Execute("INSERT INTO maps VALUES ('default/n/', '{\"event000\":0,\"event299\":1}')");
        new MapMerger(store, nodes.Table).RemoveOverlaps();
        Assert.Equal(299L, nodes.Read("default", ["n", "event299"]));
        // If the merge had left the 1 in the first row, it would reappear now that 299 is removed.
        nodes.Write("default", new(["n", "event299"], null));
        Assert.Equal(0L, Tree.Children(nodes.Read("default", ["n"])).First().Value);
        Assert.Null(Tree.At(nodes.Read("default", ["n"]), ["event299"]));
    }

    private protected virtual CloudStore OpenStore() => new Backend.SqliteStore(CloudFile);

    /// <summary>
    /// All three share one store. Writing a node doesn't log it here: the caller adds it to the
    /// log, and begins a history before its first write.
    /// </summary>
    private protected static (CommitLog Log, Revisions Revisions, NodeStore Nodes) CreateNodes(CloudStore store)
    {
        CommitLog log = new(store);
        Revisions revisions = new(store);
        return (log, revisions, new(store, revisions));
    }

    /// <summary>Fetches what is new for a device, page by page. Returns whether anything was.</summary>
    private static bool CatchUp(NodeCache device, string[] own, Revisions revisions, NodeStore nodes, ref int pages)
    {
        var (node, isOther) = (device.Find("default", own) ?? new(own), false);
        // Counts each fetched page: "continue" gets to this increment, but the return doesn't,
        // hence the extra one before it.
        for (HashSet<string>? maps = null; ; pages++)
        {
            var page = revisions.Read("noa", "default", own, new(CallData.CreateMap(
                ("history", node.History), ("revision", node.Revision), ("after", node.After))));
            if (!nodes.IsMap("default", own) && nodes.Read("default", own) is { } value)
                page["value"] = value;
            CallData news = new(page);
            // A page marked as new starts an empty set, which goes to StorePage with this page and
            // the following ones. Without such a page, StorePage gets null.
            if (news["isNew"] is not null)
                maps = [];
            node = new(own, news.GetText("history"), news.GetNumber("revision"), news.GetText("after"));
            // The operator |= evaluates its right side in any case, so a page is stored even if an
            // earlier one already brought a change.
            isOther |= device.StorePage("default", node, news, maps)!.Value;
            if (news["isLast"] is null)
                continue;
            pages++;
            return isOther;
        }
    }

    /// <summary>
    /// Comparing text is strict about the order of names, but ignores which collection types hold
    /// them.
    /// </summary>
    private static string JsonOf(object? value) => Tree.ToJson(value).ToJson();

    /// <summary>
    /// Next(1, 5) gives 1 to 4 names, so the path is never empty. The value may be null, which
    /// removes the node.
    /// </summary>
    private NodeWrite CreateWrite() =>
        new([.. Enumerable.Range(0, _random.Next(1, 5)).Select(_ => Name())], Tree.Normalise(CreateValue(3)));

    /// <summary>
    /// Some names sort differently depending on the comparison: "10" comes before "2" as text, and
    /// U+FFFD comes before U+1F3B8 in UTF-8 bytes but after it in UTF-16 units.
    /// </summary>
    private string Name() => Names[_random.Next(Names.Length)];

    /// <summary>
    /// At depth 0 only the cases 0 to 3 can occur, which hold no further values, so the recursion
    /// ends. Case 5 makes a map of up to 299 names at depth 1 only; at other depths it falls
    /// through to the small map.
    /// </summary>
    private object? CreateValue(int depth) => _random.Next(depth == 0 ? 4 : 8) switch
    {
        0 => null,
        1 => 7,
        2 => "\0\"é",
        3 => new string('x', _random.Next(1000)),
        4 => Enumerable.Range(0, _random.Next(5)).Select(_ => CreateValue(depth - 1)),
        // More than fits into a row.
        5 when depth == 1 =>
            Enumerable.Range(0, _random.Next(300)).ToDictionary(i => $"{Name()}{i}", _ => CreateValue(0)),
        _ => Names.Where(_ => _random.Next(3) == 0).ToDictionary(static name => name, _ => CreateValue(depth - 1)),
    };
}
