using Orvo.Core.Algorithm;
using Orvo.Core.Container;
using Orvo.Core.Extensions.Collections;

namespace Spare.Tests;

public sealed class ContainerTests
{
    [Fact]
    public void AFullCacheRemovesTheLeastRecentlyUsedItems()
    {
        var time = new ManualTimeProvider(DateTimeOffset.UnixEpoch);
        Cache<int> cache = new(time);
        List<object> dropped = [];
        for (var i = 0; i < 100; i++)
            Add(i);
        cache.Get(0);
        time.Advance(TimeSpan.FromSeconds(1));
        Assert.Empty(dropped);

        Add(100);

        Assert.Equal(70, cache.Count);
        Assert.Equal(31, dropped.Count);
        Assert.Equal((31, 1), ((int)dropped[0], (int)dropped[^1]));
        Assert.True(cache.Contains(0) && cache.Contains(100));
        Assert.Throws<Contract.AssertionException>(() => cache.Get(1));

        void Add(int key)
        {
            cache.Add(key, key, (k, _) => dropped.Add(k));
            time.Advance(TimeSpan.FromSeconds(1));
        }
    }

    [Theory]
    [InlineData(10, 7), InlineData(5, 4), InlineData(15, 10), InlineData(45, 32)]
    public void RoundsTheNumberOfItemsToKeep(int max, int kept) =>
        Assert.Equal(kept, new Cache<int> { MaxSize = max }.MaxFillCount);

    [Fact]
    public void ComparesPairsAndClampsRanges()
    {
        Assert.True(new UnorderedPair<int>(1, 2) == new UnorderedPair<int>(2, 1));
        Assert.Equal(new UnorderedPair<int>(1, 2).GetHashCode(), new UnorderedPair<int>(2, 1).GetHashCode());
        Assert.False(new UnorderedPair<int>(1, 2) == new UnorderedPair<int>(1, 3));
        Assert.Equal(5, new IntRange(3, 10) { Length = 2 }.End);
        Assert.Equal((5f, 1f), (new FloatRange(5, 1).Clamp(3), new FloatRange(5, 1).Clamp(7)));
        Assert.Equal([1, 3, 6], new[] { 1, 2, 3 }.Accumulate(0, (a, b) => a + b));
        Assert.Equal([3, 6], new[] { 1, 2, 3 }.Accumulate((a, b) => a + b));
        Assert.Equal("b", new Dictionary<string, int> { ["a"] = 1, ["b"] = 1 }.Reversed()[1]);
    }

    [Fact]
    public void SearchesVisitEachNodeOnce()
    {
        Dictionary<char, string> edges = new() { ['A'] = "BCA", ['B'] = "D", ['C'] = "DA", ['D'] = "" };
        Assert.Equal("ABCD", Walk(Search.BreadthFirstSearch));
        Assert.Equal("ACDB", Walk(Search.DepthFirstSearch));

        string Walk(Action<char, Search.Visit<char>, Search.Adjacent<char>> search)
        {
            var visited = "";
            search('A', node => (visited += node).Length > 0, node => edges[node]);
            return visited;
        }
    }
}
