/*
 * Checks textures from their pixels to the screen: the order of pixels, decoding of PNG files,
 * sprites, borders, partial fills and levels. Most tests start from the 2 x 2 texture of
 * CreateTexture, whose four different colours show which pixel ended up where. Texture rows start
 * at the bottom, while the screen positions given to At and PixelAt start at the top.
 */
namespace Engine.Tests.Drawing;

public sealed class TextureTests : StageTest
{
    private static readonly Colour32 Red = new(255, 0, 0);
    private static readonly Colour32 Green = new(0, 255, 0);
    private static readonly Colour32 Blue = new(0, 0, 255);
    private static readonly Colour32 White = new(255, 255, 255);

    [Fact]
    public void PixelsAreOrderedFromTheBottom()
    {
        var read = Texture.Decode(CreateTexture().ToPng());

        // Red and green form the lower row, blue and white the upper one. Enlarged to 20 x 20, red
        // is therefore at the lower left and blue at the upper left.
        Assert.Equal([Red, Green, Blue, White], read.GetPixels());
        Show(new SceneObject("Shown") { At(0, 0, 20, 20), new RawImage { Texture = read } });
        Assert.Equal(Red, PixelAt(2, 18));
        Assert.Equal(Blue, PixelAt(2, 2));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    [InlineData(60)]
    public void RejectsDamagedFiles(int length)
    {
        // The lengths give an empty file, one that ends within the 8 bytes of the PNG signature,
        // and one that ends after the header. The whole file has to be longer than 60 bytes, or
        // the cut would not damage it.
        var file = CreateTexture().ToPng();
        var error = Assert.Throws<InvalidDataException>(() => Texture.Decode(file[..length]));
        Assert.Contains("picture", error.Message, StringComparison.Ordinal);
    }

    [Fact]
    public void DecodesFilesInTheBackground()
    {
        Texture? read = null;
        Exception? error = null;
        _ = Load();
        // The error is set last, so waiting for it also covers the first, successful decoding.
        Host.WaitUntil(() => error is not null);
        Assert.Equal((2, 2), (read?.Width, read?.Height));
        Assert.IsType<InvalidDataException>(error);

        async Task Load()
        {
            read = await Texture.DecodeAsync(CreateTexture().ToPng());
            try
            {
                await Texture.DecodeAsync([1, 2, 3]);
            }
            catch (Exception thrown)
            {
                error = thrown;
            }
        }
    }

    [Fact]
    public void ImagesFollowTheirTextureUntilItIsDestroyed()
    {
        var texture = CreateTexture();
        Show(
            new("Raw") { At(0, 0, 20, 20), new RawImage { Texture = texture } },
            new("Image") { At(30, 0, 20, 20), new Image { Sprite = new(texture, new(1, 0, 1, 1)) } });
        Assert.Equal(Green, PixelAt(40, 10));

        texture.SetPixels([White, Blue, Red, Red]);
        Host.Step();
        Assert.Equal((White, Blue), (PixelAt(2, 18), PixelAt(40, 10)));

        texture.Destroy();
        Host.Step();
        // The point (2, 2) was red before, so white means that the image is gone. At (2, 18) the
        // texture itself was white, which would prove nothing.
        Assert.Equal((White, White), (PixelAt(2, 2), PixelAt(40, 10)));
        Assert.Throws<InvalidOperationException>(() => texture.GetPixels());
    }

    [Fact]
    public void DrawsBordersAndPartialFills()
    {
        Texture framed = new(3, 3);
        framed.SetPixels([Red, Red, Red, Red, Blue, Red, Red, Red, Red]);
        Sprite sprite = new(framed) { Border = new(1) };
        Show(
            new("Frame") { At(0, 0, 60, 40), new Image { Sprite = sprite } },
            new("Half") { At(100, 0, 60, 40), new Image { Colour = Red, Fill = ImageFill.Right, FillAmount = 0.5f } },
            new("Quarter")
            {
                At(200, 0, 40, 40), new Image { Colour = Red, Fill = ImageFill.Clockwise, FillAmount = 0.25f },
            });

        // The border keeps its width of one pixel, and the blue middle is stretched over the rest.
        Assert.Equal((Red, Blue, Blue, Red), (PixelAt(0, 20), PixelAt(1, 20), PixelAt(58, 38), PixelAt(59, 20)));
        // The right half starts at 100 + 30 = 130. The clockwise quarter starts at the top and
        // covers the upper right part around the centre (220, 20).
        Assert.Equal((White, Red), (PixelAt(128, 20), PixelAt(132, 20)));
        Assert.Equal((Red, White, White), (PixelAt(230, 10), PixelAt(210, 10), PixelAt(230, 30)));
    }

    [Fact]
    public void EachLevelHasItsOwnPixels()
    {
        Texture texture = new(2, 2, levels: 2);
        texture.SetPixels([Red, Red, Red, Red]);
        // Level 1 has half the size, 1 x 1, and so takes a single pixel.
        texture.SetPixels([Blue], level: 1);

        Assert.Equal([Blue], texture.GetPixels(1));
        texture.Seal();
        Assert.False(texture.IsReadable);
    }

    private static Texture CreateTexture()
    {
        Texture made = new(2, 2) { IsSmooth = false };
        made.SetPixels([Red, Green, Blue, White]);
        return made;
    }

    private Colour32 PixelAt(int x, int y) => Host.ReadPixel(x, y);
}
