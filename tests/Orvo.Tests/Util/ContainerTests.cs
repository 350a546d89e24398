/*
 * Checks an object pool by the log of its callbacks and a rotatable list by the order in which it
 * is read.
 */
using Orvo.Core.Container;

namespace Orvo.Tests.Util;

public sealed class ContainerTests
{
    [Fact]
    public void AKeyedPoolReusesTheLastReleasedItem()
    {
        List<string> calls = [];
        var made = 0;
        Pool<string, int> pool = new(
            4, _ => ++made, (k, v) => calls.Add($"+{k}{v}"), (k, v) => calls.Add($"-{k}{v}"), v => calls.Add($"x{v}"));
        Assert.Equal(pool.Get("a"), pool.Get("a"));
        pool.Get("b");
        pool.Remove("a");
        // Item 1 came back with key "a", so "c" receives it and no third item is made.
        Assert.Equal(1, pool.Get("c"));
        Assert.Equal(["+a1", "+b2", "-a1", "+c1"], calls);
        pool.Clear();
        pool.Flush();
        // Sorting keeps the check independent of the order in which keys and items are let go.
        Assert.Equal(["-b2", "-c1", "x1", "x2"], calls.Skip(4).Order());
    }

    [Fact]
    public void ARotatableListStartsAtItsHead()
    {
        RotatableList<char> ring = ['a', 'b', 'c', 'd'];
        ring.RotateRight();
        ring.RotateRight();
        Assert.Equal(('c', 'b'), (ring.Head, ring.Tail));
        List<char> read = [];
        foreach (var c in ring)
            read.Add(c);
        Assert.Equal("cdab", string.Concat(read));
        ring.RotateLeft();
        ring.RotateLeft();
        ring.RotateLeft();
        // RotateLeft takes the head back one place: from c to b, to a, and round to d.
        Assert.Equal('d', ring.Head);
    }
}
