/*
 * Places a bubble next to targets of various sizes on a stage of 412 by 892 units and compares
 * their corners. ShowTip builds the scene, lets it settle for two frames and returns both sets of
 * corners, of which 0 and 2 are the lowest and the highest.
 */
using Tirro.Shell;

namespace Pages.Tests;

public sealed class TipPositionTests : StageTest
{
    /// <summary>The explained element stays visible, even if there is hardly any space.</summary>
    [Theory]
    [InlineData(40, 100, 80, 100)]
    [InlineData(40, 700, 80, 100)]
    [InlineData(0, 235, 412, 420)]
    [InlineData(0, 245, 412, 420)]
    [InlineData(0, 20, 60, 850)]
    public void ATipNeverCoversItsTarget(float x, float y, float width, float height)
    {
        var (element, tip) = ShowTip(x, y, width, height);
        // Holds the overlap on each axis. The rectangles intersect only if both values are
        // positive, so a gap of 10 units on one axis gives -10 and is enough.
        var shared = Vector2.Min(element[2], tip[2]) - Vector2.Max(element[0], tip[0]);
        Assert.True(Math.Min(shared.X, shared.Y) <= 0, $"{tip[0]} to {tip[2]}");
        Assert.True(tip[0] is { X: >= 0, Y: >= 0 } && tip[2] is { X: <= 412, Y: <= 892 }, $"{tip[0]} to {tip[2]}");
    }

    /// <summary>The upper part of a large element is read first.</summary>
    [Fact]
    public void ATipWithoutSpaceCoversTheLowerEnd()
    {
        // The target spans 130 to 690, which leaves 130 and 202 units at its ends. Neither holds
        // the bubble's height of 210, so some overlap can't be avoided.
        var (element, tip) = ShowTip(0, 130, 412, 560);
        Assert.InRange(tip[2].Y, 0, element[0].Y + 110);
    }

    private (Vector2[] Element, Vector2[] Tip) ShowTip(float x, float y, float width, float height)
    {
        RectNode target = At(x, y, width, height), bubble = At(0, 0, 300, 210);
        Show(new SceneObject("Page")
        {
            RectNode.Fill(), new SceneObject("Element") { target },
            new SceneObject("Place")
            {
                new BubblePositioner { Target = target, Bubble = bubble }, new SceneObject("Bubble") { bubble },
            },
        });
        Host.Step(2);
        return (target.WorldCorners(), Host.Find("Place").Rect.WorldCorners());
    }
}
