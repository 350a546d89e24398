/*
 * Checks how a sprite is cut to fit a rectangle, and the pixels that result. The cut tests call
 * GenerateCuts directly and compare pairs of a position and a texture pixel. The others show an
 * SdfImage and read the screen back; their rounded shapes come from Rounded, which reuses the
 * distance field of one circle for different radii.
 */
namespace Spare.Tests;

public sealed class SdfImageTests : StageTest
{
    private static readonly Colour Red = new(1, 0, 0);
    private static readonly Colour32 Ground = new(255, 255, 255);
    private static readonly OutlineShape Circle = new("M0 5a5 5 0 1 0 10 0a5 5 0 1 0 -10 0z", 10, 10);

    private readonly Sprite _corners = DistanceField.Create(Circle, hasCorners: true);

    /// <summary>
    /// The picture is twice as wide as the square it goes into. Fit keeps the full width at 100 /
    /// 200 = 0.5, so the height spans 200 pixels, from -50 to 150, beyond the picture. Cover keeps
    /// the height and takes the middle 100 columns. Stretch shrinks just the width, and its 0.632
    /// equals 1 / sqrt((2² + 1²) / 2). NineSlice gives the same, as this sprite was made without
    /// corners.
    /// </summary>
    [Theory]
    [InlineData(GraphicLayoutMode.Stretch, 0, 200, 0, 100, 0.632f)]
    [InlineData(GraphicLayoutMode.Fit, 0, 200, -50, 150, 0.5f)]
    [InlineData(GraphicLayoutMode.Cover, 50, 150, 0, 100, 1)]
    [InlineData(GraphicLayoutMode.NineSlice, 0, 200, 0, 100, 0.632f)]
    public void FitsAPictureIntoARectangle(
        GraphicLayoutMode mode, float left, float right, float bottom, float top, float scale)
    {
        Sprite wide = new(new Texture(200, 100));

        var cuts = SpriteCuts.GenerateCuts(mode, wide, new(7, 8), new(100), cornerRadius: 10, margin: 0);

        Assert.Equal([new(7, left), new(107, right)], cuts.Horizontal);
        Assert.Equal([new(8, bottom), new(108, top)], cuts.Vertical);
        Assert.Equal(scale, cuts.Scale, 3);
    }

    [Fact]
    public void CornersKeepTheirSize()
    {
        var cuts = SpriteCuts.GenerateCuts(
            GraphicLayoutMode.NineSlice, _corners, Vector2.Zero, new(100, 60), cornerRadius: 20, margin: 0.25f);

        // A corner takes 24 pixels for 30 units at any side length. Both inner cuts sit at pixel
        // 24, so the middle stretches a single line of the texture.
        Assert.Equal([new(-10, 0), new(20, 24), new(80, 24), new(110, 48)], cuts.Horizontal);
        Assert.Equal([new(-10, 0), new(20, 24), new(40, 24), new(70, 48)], cuts.Vertical);
        // The edge of the shape is that of the rectangle.
        Assert.Equal(8, SpriteCuts.Interp(0, cuts.Horizontal));
    }

    [Fact]
    public void DrawsRoundedCorners()
    {
        Show(new SceneObject("Card") { At(10, 10, 100, 60), new SdfImage { Colour = Red, Shape = Rounded(20) } });

        // Green tells the two apart, as it is 255 in the white ground and 0 in the red card. The
        // card covers x from 10 to 109 and y from 10 to 69.
        foreach (var (x, y) in ((int, int)[])[(10, 10), (109, 10), (10, 69), (109, 69), (9, 40), (110, 40), (60, 70)])
            Assert.InRange(Host.ReadPixel(x, y).G, 250, 255);
        foreach (var (x, y) in ((int, int)[])[(17, 17), (102, 17), (17, 62), (102, 62), (10, 40), (109, 40), (60, 69)])
            Assert.InRange(Host.ReadPixel(x, y).G, 0, 5);
    }

    [Fact]
    public void DrawsAShadowAtItsOffset()
    {
        // The offset counts y upwards and the pixels count it downwards, so (60, -60) moves the
        // centre from (30, 30) to (90, 90).
        var shape = Rounded(10, new Falloff(0, 1, new(0, 0, 1)), new(60, -60));
        Show(new SceneObject("Card") { At(10, 10, 40, 40), new SdfImage { Colour = Red, Shape = shape } });

        Assert.Equal((Colour32)Red, Host.ReadPixel(30, 30));
        Assert.Equal(new Colour32(0, 0, 255), Host.ReadPixel(90, 90));
        Assert.Equal(Ground, Host.ReadPixel(60, 60));
    }

    [Fact]
    public void AFittedPictureShowsNoNeighbouringPixels()
    {
        Texture both = new(8, 4);
        // The sprite owns the red left half; blue appears if sampling leaves its region.
        both.SetPixels([.. Enumerable.Range(0, 32).Select(i => i % 8 < 4 ? (Colour32)Red : new Colour32(0, 0, 255))]);
        SdfImage image = new()
        {
            Shape = Rounded(5), Image = new(both, new(0, 0, 4, 4)), ImageStretchingBehavior = GraphicLayoutMode.Fit,
        };
        Show(new SceneObject("Wide") { At(0, 0, 120, 40), image });
        Assert.Equal(
            [Ground, (Colour32)Red, (Colour32)Red, (Colour32)Red, Ground],
            [.. ((int[])[20, 50, 60, 70, 100]).Select(x => Host.ReadPixel(x, 20))]);

        image.ImageStretchingBehavior = GraphicLayoutMode.Cover;
        Host.Step();
        // A texture pixel is 30 units wide here, so x = 116 lies past the centre of the last red
        // column, where smoothing could mix in the blue one.
        Assert.Equal((Colour32)Red, Host.ReadPixel(116, 20));
    }

    [Fact]
    public void FillsTheRectangleWithoutAShape()
    {
        SdfImage image = new() { Colour = Red };
        Show(new SceneObject("Plain") { At(0, 0, 40, 40), image });

        Assert.Equal((Colour32)Red, Host.ReadPixel(2, 37));
        Assert.Equal((Colour32)Red, Host.ReadPixel(37, 2));
        Assert.All(image.Mesh.Vertices, static v => Assert.Equal(new Vector4(0, 0, 1, 1), v.Uv0));
    }

    private SdfShape Rounded(int radius, Falloff shadow = default, Vector2 offset = default) => new()
    {
        Sdf = _corners, StretchBehavior = GraphicLayoutMode.NineSlice, CornerRadius = radius, DropShadowEdge = shadow,
        ShadowOffset = offset,
    };
}
