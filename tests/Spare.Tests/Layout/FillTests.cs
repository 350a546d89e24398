/*
 * Checks how FillRotated and FillScaled fit a rect to its parent, by stepping the stage after each
 * change and comparing rotation, size and scale.
 */
namespace Spare.Tests;

public sealed class FillTests : StageTest
{
    [Fact]
    public void FillsTheParent()
    {
        RectNode parent = new() { SizeDelta = new(300, 200) };
        RectNode turned = new();
        RectNode scaled = new() { SizeDelta = new(100, 50) };
        // A width of 0 gives no usable ratio, and the scale is expected to stay at 1.
        RectNode empty = new() { SizeDelta = new(0, 50) };
        FillScaled fill = new();
        Show(new SceneObject("Parent")
        {
            parent,
            new SceneObject("Turned") { turned, new FillRotated { Rotation = FillRotated.RotationType.Left } },
            new SceneObject("Scaled") { scaled, fill },
            new SceneObject("Empty") { empty, new FillScaled() },
        });
        Host.Step();
        Assert.Equal((90f, new Vector2(200, 300)), (turned.Rotation, turned.Size));
        // Fitting takes the smaller of 300 / 100 = 3 and 200 / 50 = 4.
        Assert.Equal((3f, 1f), (scaled.Scale.X, empty.Scale.X));
        fill.ScalingMode = FillScaled.Mode.EnvelopeParent;
        parent.SizeDelta = new(300, 300);
        Host.Step();
        // Enveloping takes the larger of 300 / 100 = 3 and 300 / 50 = 6.
        Assert.Equal((new Vector2(300, 300), 6f), (turned.Size, scaled.Scale.X));
        // As when the window is resized and the layout changes.
        scaled.Scale = Vector2.One;
        Host.Step();
        Assert.Equal(6f, scaled.Scale.X);
    }
}
