/*
 * Checks the geometry of RectNode and the scale of Canvas against numbers worked out by hand for a
 * page of 412 by 892 units. World corners run from the bottom left through the top left and top
 * right to the bottom right, with Y pointing up.
 */
namespace Engine.Tests;

public sealed class RectNodeTests : StageTest
{
    [Fact]
    public void OffsetsSizeAndInsetsAgree()
    {
        var rect = new RectNode { AnchorMin = new(0, 0), AnchorMax = new(1, 0.5f), Pivot = new(0.25f, 1) };
        Show(new SceneObject("a") { rect });
        rect.SetOffsets(new(10, 20), new(-30, -40));
        Assert.Equal((new Vector2(10, 20), new Vector2(-30, -40)), (rect.OffsetMin, rect.OffsetMax));
        // The anchors span 412 by 446. The offsets move the lower left corner in by (10, 20) and
        // the upper right by (30, 40), so 40 and 60 are lost.
        Assert.Equal(new Vector2(412 - 40, 446 - 60), rect.Size);
        Assert.Equal([new(10, 20), new(10, 406), new(382, 406), new(382, 20)], rect.WorldCorners());

        rect.SetInset(Edge.Right, 5, 100);
        rect.SetInset(Edge.Top, 7, 50);
        // Insets count from the parent's edges, not from the anchors: the right side is 412 - 5 =
        // 407 and the top 892 - 7 = 885.
        Assert.Equal((new Vector2(307, 835), new Vector2(407, 885)), (rect.WorldCorners()[0], rect.WorldCorners()[2]));
    }

    [Fact]
    public void ChildrenMoveWithTheirParent()
    {
        var child = new RectNode { Position = new(10, 0), SizeDelta = new(20), Rotation = 90 };
        var parent = new RectNode { SizeDelta = new(100), Scale = new(2) };
        RectNode turned = new() { SizeDelta = new(10), Position = new(-50, 5), Rotation = 30 };
        SceneObject other = new("other") { turned };
        Show(new SceneObject("parent") { parent, new SceneObject("child") { child } }, other);
        // The parent sits at the page's centre, (206, 446), and its scale of 2 doubles the child's
        // offset of 10.
        Assert.Equal(new Vector2(206 + 20, 446), child.WorldPosition);
        parent.Position = new(5, 5);
        Assert.Equal(new Vector2(206 + 25, 451), child.WorldPosition);
        var before = child.WorldCorners();

        // The old parent is scaled by 2 and the new one turned by 30 degrees, so the child's local
        // scale, rotation and position all have to change for its corners to stay.
        child.Object.SetParent(other, keepWorldTransform: true);

        foreach (var (expected, actual) in before.Zip(child.WorldCorners()))
            Assert.True((expected - actual).Length() < 0.01f, $"{expected} {actual}");
    }

    [Theory]
    [InlineData(824, 892, 0, 2)]
    [InlineData(824, 892, 1, 1)]
    [InlineData(824, 892, 0.5f, 1.41421f)]
    [InlineData(824, 892, 0, 1.784f, 500)]
    [InlineData(824, 1784, 0, 2, 500)]
    public void ACanvasScalesByWidthAndHeight(int width, int height, float match, float scale, float least = 0)
    {
        Page.Get<Canvas>()!.MinSize = new(0, least);
        Page.Get<Canvas>()!.ReferenceSize = new(412, 892);
        Page.Get<Canvas>()!.Match = match;
        Show();
        Host.Stage.ResizeSurface(width, height, 1);
        // Width alone gives 824 / 412 = 2 and height alone 892 / 892 = 1; a match of 0.5 gives
        // their geometric mean, the root of 2. With a least height of 500, a scale of 2 would
        // leave 446 units, so it drops to 892 / 500 = 1.784.
        Assert.Equal(scale, Page.Get<Canvas>()!.Scale, 0.001f);
        Assert.Equal(width / scale, Page.Rect.Width, 0.1f);
    }
}
