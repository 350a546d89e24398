using static Gallery.Parts;

namespace Gallery;

/// <summary>Pictures: tinted, cropped, stretched around their borders, partly filled, repeated, and a missing
/// one.</summary>
public static class ImagesScene
{
    public static SceneObject Build()
    {
        var sun = Sun();
        Sprite whole = new(sun);
        Sprite framed = new(Frame()) { Border = new(12) };
        Region beyond = new(0.25f, 0.25f, 2, 1.5f);
        var gone = Sun();
        gone.Destroy();
        return new SceneObject("Images")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            Text("Sprite, tinted, a quarter of it, its shape kept", "Caption 1", 20, 20, width: 372),
            Shown(20, 44, 84, 84, new Image { Sprite = whole }),
            Shown(116, 44, 84, 84, new Image { Sprite = whole, Colour = Theme.Colour("blue/300") }),
            Shown(212, 44, 84, 84, new Image { Sprite = new(sun, new(32, 32, 32, 32)) }),
            Shown(308, 44, 84, 40, new Image { Sprite = whole, KeepsShape = true }),
            Text("Borders that keep their size", "Caption 1", 20, 148),
            Shown(20, 172, 40, 40, new Image { Sprite = framed }),
            Shown(72, 172, 180, 40, new Image { Sprite = framed }),
            Shown(264, 172, 128, 80, new Image { Sprite = framed, Colour = Theme.Colour("green/sprout") }),
            Text("Filled in part", "Caption 1", 20, 270),
        }.With(Enum.GetValues<ImageFill>().Select((fill, i) =>
            Shown(20 + i * 63, 294, 56, 56, new Image { Sprite = whole, Fill = fill, FillAmount = 0.7f }))).With(
            Text("Repeated, mirrored, small, and one whose texture is gone", "Caption 1", 20, 370, width: 372),
            Shown(20, 394, 116, 84, new RawImage { Texture = Sun(TextureWrap.Repeat), Part = beyond }),
            Shown(148, 394, 116, 84, new RawImage { Texture = Sun(TextureWrap.Mirror), Part = beyond }),
            Shown(276, 394, 16, 16, new RawImage { Texture = sun }),
            Shown(308, 394, 84, 84, new RawImage { Texture = gone }));
    }

    private static SceneObject Shown(float x, float y, float width, float height, Graphic graphic) =>
        new(graphic.GetType().Name) { At(x, y, width, height), graphic };

    /// <summary>A white picture with a low sun and a yellow corner, which show its orientation. Decoded from a
    /// file.</summary>
    internal static Texture Sun(TextureWrap wrap = TextureWrap.Clamp)
    {
        const int size = 64;
        var pixels = new Colour32[size * size];
        for (var y = 0; y < size; y++)
        {
            for (var x = 0; x < size; x++)
            {
                var distance = Vector2.Distance(new(x, y), new(32, 20));
                pixels[y * size + x] = distance < 14 ? new(240, 100, 92)
                    : x < 12 && y < 12 ? new(247, 194, 84)
                    : y < 20 ? new(44, 105, 175) : new(255, (byte)(255 - y), (byte)(250 - 2 * y));
            }
        }

        Texture made = new(size, size) { Wrap = wrap };
        made.SetPixels(pixels);
        return wrap == TextureWrap.Clamp ? Texture.Decode(made.ToPng()) : made;
    }

    private static Texture Frame()
    {
        const int size = 36;
        var pixels = new Colour32[size * size];
        for (var i = 0; i < pixels.Length; i++)
        {
            var (x, y) = (i % size, i / size);
            var edge = Math.Min(Math.Min(x, y), Math.Min(size - 1 - x, size - 1 - y));
            var isCorner = Math.Min(x, size - 1 - x) < 12 && Math.Min(y, size - 1 - y) < 12;
            pixels[i] = edge < 3 ? new(29, 33, 54) : isCorner ? new(200, 200, 200) : new(255, 255, 255);
        }

        Texture made = new(size, size);
        made.SetPixels(pixels);
        return made;
    }
}
