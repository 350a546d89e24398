namespace Engine.Tests;

public sealed class TextLabelTests : StageTest
{
    private const string Long = "A song about a very long road home";

    private TextLabel Show(TextLabel label, float width = 100, float height = 40)
    {
        Show(new SceneObject("label") { At(10, 10, width, height), label });
        return label;
    }

    [Fact]
    public void PrefersTheSizeOfItsText()
    {
        var label = Show(new TextLabel { Text = Long });
        Assert.True(label.PreferredWidth > 200);
        Assert.Equal(label.Layout.Height, label.PreferredHeight);
        label.Rect.Width = label.PreferredWidth;
        Assert.Equal(1, label.Layout.LineCount);
        label.Text = "Short";
        Assert.True(label.PreferredWidth < 50);
    }

    [Fact]
    public void LeavesNoSingleWordOnTheLastLine()
    {
        var label = Show(new TextLabel { Text = Long });
        var whole = label.PreferredWidth;
        label.Rect.Width = whole - 1;
        Assert.Equal(2, label.Layout.LineCount);
        // The last line is "road home".
        Assert.InRange(label.Layout.Width, 0.62f * whole, 0.78f * whole);
        label.BalancesLines = true;
        Assert.Equal((2, true), (label.Layout.LineCount, label.Layout.Width < 0.62f * whole));
    }

    [Theory]
    [InlineData(HorizontalAlignment.Left, VerticalAlignment.Top)]
    [InlineData(HorizontalAlignment.Center, VerticalAlignment.Capline)]
    [InlineData(HorizontalAlignment.Geometry, VerticalAlignment.Geometry)]
    [InlineData(HorizontalAlignment.Right, VerticalAlignment.Bottom)]
    [InlineData(HorizontalAlignment.Flush, VerticalAlignment.Middle)]
    public void CharacterBoxesMatchTheDrawing(HorizontalAlignment across, VerticalAlignment down)
    {
        var label = Show(new TextLabel { Text = "H H", Colour = Colour.Black, Align = across, VerticalAlign = down });
        var boxes = label.FindCharBoxes();
        Assert.Equal([false, true, false], boxes.Select(b => b.IsBlank));
        // The left stem of each letter is drawn from top to bottom.
        using var pixels = Host.Stage.Surface.SkiaSurface.PeekPixels();
        foreach (var box in new[] { boxes[0], boxes[2] })
        {
            foreach (var y in new[] { box.Min.Y + 1.5f, box.Max.Y - 1.5f })
            {
                var place = Vector2.Transform(new(box.Min.X + 0.75f, y), label.Rect.ToWorld);
                Assert.True(pixels.GetPixelColor((int)place.X, 892 - (int)place.Y - 1).Red < 200);
            }
        }
    }

    [Fact]
    public void ShrinksTheTextUntilItFits()
    {
        var label = Show(new TextLabel { Text = "Extraordinary songs", Size = 40, MinSize = 5 });
        Assert.Equal(2, label.Layout.LineCount);
        Assert.InRange(label.Layout.Width, 80, 100);
        Assert.True(label.Layout.Height <= 40);
    }

    [Theory]
    [InlineData(0.5f, 22)]
    [InlineData(1, 11)]
    [InlineData(2, 8)]
    public void KeepsAMinimumSizeOnScaledPages(float scale, float size)
    {
        Page.Get<Canvas>()!.MinTextSize = 11;
        TextLabel small = new() { Text = "Am", Size = 8 }, large = new() { Text = "Am", Size = 40 };
        SceneObject text = new("Small") { At(0, 0, 100, 40), small };
        // Measured without a parent.
        Assert.Equal(HeightOf(8), small.PreferredHeight, 0.01f);
        Show(new SceneObject("Part") { new Fitted(scale), text, new SceneObject("Large") { large } });
        Assert.Equal(HeightOf(size), small.Layout.Height, 0.01f);
        Assert.Equal(HeightOf(40), large.Layout.Height, 0.01f);
        // The size doesn't change during an animation.
        small.Object.Parent!.Rect.Scale = new(0.1f);
        small.Text = "F";
        Assert.Equal(HeightOf(size), small.Layout.Height, 0.01f);

        static float HeightOf(float size) => new TextLayout("Am", new(size)).Height;
    }

    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 1)]
    public void ShortensLongTextWithAnEllipsis(bool wrap, int lines)
    {
        var label = Show(new TextLabel { Text = Long, Wrap = wrap, OverflowMode = TextOverflow.Ellipsis });
        Assert.Equal(lines, label.Layout.LineCount);
        Assert.Equal(Long.Length, label.FindCharBoxes().Length);
        Assert.True(label.FindCharBoxes().Max(b => b.Max.X) < label.Rect.Max.X - 5);
        Assert.True(label.FindCharBoxes()[^1].IsBlank);
    }

    private sealed class Fitted(float scale) : Component, IPermanentScale
    {
        public float PermanentScale { get; set; } = scale;
    }
}
