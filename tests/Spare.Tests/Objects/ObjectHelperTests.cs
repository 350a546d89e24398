/*
 * Checks helpers for scene objects, textures, image sets, row lists and object pools. The tests
 * share no state of their own: each builds its objects, calls one helper and compares the outcome.
 * Those that depend on a live hierarchy first put their objects on the stage with Show.
 */
using Orvo.Core.Container;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Spare.Tests;

public sealed class ObjectHelperTests : StageTest
{
    /// <summary>
    /// The limit counts ancestors, with the object itself on top: 2 leaves A and B before C. A
    /// limit of 0 still names the parent.
    /// </summary>
    [Theory]
    [InlineData(int.MaxValue, "/Root/A/B/C")]
    [InlineData(2, ".../A/B/C")]
    [InlineData(0, ".../B/C")]
    public void LimitsTheAncestorsOfAPath(int limit, string path)
    {
        SceneObject c = new("C");
        _ = new SceneObject("Root") { new SceneObject("A") { new SceneObject("B") { c } } };
        Assert.Equal(path, c.FullPathInHierarchy(limit));
    }

    [Fact]
    public void AveragesTheColourOfARegion()
    {
        Texture texture = new(2, 1);
        texture.SetPixels([new(200, 0, 0), new(0, 100, 0)]);
        Assert.Equal(new Colour32(200, 0, 0), texture.GetAverageColor(new Region(0, 0, 1, 1)));
        Assert.Equal(
            new Colour32(0, 100, 0), new Sprite(texture, new Region(1, 0, 1, 1)).GetAverageColor(atlased: true));
        // The average is a root mean square per channel with the fraction cut off: the root of
        // 200²/2 is 141.4, and that of 100²/2 is 70.7.
        Assert.Equal(new Colour32(141, 70, 0), texture.GetAverageColor());
        // After sealing, the same call gives transparent black instead of an average or an
        // exception.
        texture.Seal();
        Assert.Equal(new Colour32(0, 0, 0, 0), texture.GetAverageColor());
    }

    /// <summary>
    /// Both memory and screen count: 1440 by 3040 gets _m with 512 but _s with 256. Width alone
    /// doesn't decide, since 2000 by 1200 gets _s.
    /// </summary>
    [Theory]
    [InlineData(512, 1080, 2340, "_s")]
    [InlineData(512, 1440, 3040, "_m")]
    [InlineData(512, 2000, 1200, "_s")]
    [InlineData(256, 1440, 3040, "_s")]
    public void SelectsTheImageSetOfADevice(int memory, int width, int height, string postfix) =>
        Assert.Equal(postfix, RuntimeQualityEstimator.PostfixFor(memory, width, height));

    [Fact]
    public void CreatesAndHidesRows()
    {
        SceneObject list = new("List") { new SceneObject("Row") { new Touchable() } };
        Show(list);
        // The counts grow, shrink and reach zero on the same list. Surplus rows are removed, but
        // the last one stays, hidden, so that a later count still has a row to copy.
        foreach (var count in new[] { 3, 5, 1, 0, 2 })
        {
            List<int> filled = [];
            list.SetChildrenCount(count, (i, row) =>
            {
                Assert.NotNull(row.Get<Touchable>());
                filled.Add(i);
            });
            Assert.Equal(Enumerable.Range(0, count), filled);
            Assert.Equal(count, list.Children.Count(static row => row.Active));
            Assert.Equal(Math.Max(1, count), list.Children.Count);
        }
    }

    [Fact]
    public void APoolKeepsIdleObjectsInTheirParent()
    {
        SceneObject used = new("Used"), parked = new("Parked");
        Show(used, parked);
        SceneObjectPool<Touchable> pool = new(() => new SceneObject("Note") { new Touchable() }, used, parked);
        var note = pool.Rent();
        pool.Return(note);
        Assert.Equal((parked, false), (note.Object.Parent, note.Object.Active));
        Assert.Same(note, pool.Rent());
        Assert.Equal((used, true), (note.Object.Parent, note.Object.ActiveInTree));
        // A pool without parents must also hand out an active object.
        Assert.True(new SceneObjectPool<Touchable>(() => new SceneObject("Root") { new Touchable() })
            .Rent().Object.ActiveInTree);
    }
}
