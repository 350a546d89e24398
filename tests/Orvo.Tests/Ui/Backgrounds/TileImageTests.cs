/*
 * Checks how a tile cuts its part out of a 60 × 20 picture, first through the static crop
 * calculation and then by reading a drawn pixel. The drawing test changes one tile step by step,
 * so its assertions depend on their order.
 */
namespace Orvo.Tests.Ui.Backgrounds;

public sealed class TileImageTests : StageTest
{
    private static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255);

    /// <summary>Creates a sprite with columns of 20 × 20 pixels.</summary>
    private static Sprite Stripes(params Colour32[] colours)
    {
        // The index below runs to 2, so at least three colours are needed; pixel 45 of a row gives
        // 45 / 20 = 2, the third.
        Texture texture = new(60, 20);
        texture.SetPixels([.. Enumerable.Range(0, 1200).Select(i => colours[i % 60 / 20])]);
        return new(texture);
    }

    [Theory]
    [InlineData(100, 100, 0, "0 0 20 20")]
    [InlineData(100, 100, 0.5f, "20 0 20 20")]
    [InlineData(100, 100, 1, "40 0 20 20")]
    [InlineData(300, 100, 1, "0 0 60 20")]
    [InlineData(600, 100, 0, "0 0 60 10")]
    [InlineData(600, 100, 1, "0 10 60 10")]
    public void CropsAPictureToItsRectangle(float width, float height, float centring, string kept)
    {
        // For 600 × 100 the ratio of 6 keeps 60 / 6 = 10 rows, and a centring of 1 puts the 10
        // spare rows before them.
        var part = TileImage.Crop(new(0, 0, 60, 20), new(width, height), centring, centring);
        Assert.Equal(kept, $"{part.X} {part.Y} {part.Width} {part.Height}");
    }

    [Fact]
    public void ShowsAPartOfThePictureInColourOrGrey()
    {
        TileImage tile = new() { Sprite = Stripes(Red, Green, Blue), HorizontalCentering = 0 };
        Show(new SceneObject("Tile") { At(0, 0, 100, 100), tile });
        Assert.Equal(Red, Host.ReadPixel(50, 50));
        tile.HorizontalCentering = 1;
        Host.Step();
        Assert.Equal(Blue, Host.ReadPixel(50, 50));
        tile.Desaturate = 1;
        Host.Step();
        Assert.Equal(new(18, 18, 18), Host.ReadPixel(50, 50));
        tile.Sprite = null;
        Host.Step();
        Assert.Equal(new(255, 255, 255), Host.ReadPixel(50, 50));
    }
}
