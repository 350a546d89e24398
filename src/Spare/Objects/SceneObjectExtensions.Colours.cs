namespace Orvo.Core.Extensions;

/// <summary>Average colours, as the root of the mean square. What can't be read has none: transparent black.</summary>
public static partial class SceneObjectExtensions
{
    private static readonly Colour32 Nothing = new(0, 0, 0, 0);

    /// <summary>The smallest copy of the texture is close enough.</summary>
    public static Colour32 GetAverageColor(this Texture? texture) =>
        texture is { IsReadable: true } ? Average(texture.GetPixels(texture.Levels - 1)) : Nothing;

    /// <summary>An area in pixels, from the lower left corner.</summary>
    public static Colour32 GetAverageColor(this Texture? texture, Region area)
    {
        if (texture is not { IsReadable: true })
            return Nothing;
        var pixels = texture.GetPixels();
        List<Colour32> within = [];
        for (var y = Math.Max(0, (int)area.Y); y < Math.Min(area.Y + area.Height, texture.Height); y++)
        {
            for (var x = Math.Max(0, (int)area.X); x < Math.Min(area.X + area.Width, texture.Width); x++)
                within.Add(pixels[x + y * texture.Width]);
        }

        return Average(within);
    }

    public static Colour32 GetAverageColor(this Sprite sprite, bool atlased = false) =>
        atlased ? sprite.Texture.GetAverageColor(sprite.Part) : sprite.Texture.GetAverageColor();

    /// <summary>The part is given within the sprite.</summary>
    public static Colour32 GetAverageColor(this Sprite sprite, Region subregion)
    {
        var whole = sprite.Part;
        var (left, bottom) = (Math.Max(0, subregion.X), Math.Max(0, subregion.Y));
        var (right, top) = (
            Math.Min(whole.Width, subregion.X + subregion.Width),
            Math.Min(whole.Height, subregion.Y + subregion.Height));
        return sprite.Texture.GetAverageColor(new(whole.X + left, whole.Y + bottom, right - left, top - bottom));
    }

    public static Colour32 GetAverageColor(this Image? image, bool atlased = false) =>
        image?.Sprite?.GetAverageColor(atlased) ?? Nothing;

    private static Colour32 Average(IReadOnlyList<Colour32> pixels)
    {
        if (pixels.Count == 0)
            return Nothing;
        var (red, green, blue) = (0f, 0f, 0f);
        foreach (var pixel in pixels)
        {
            red += pixel.R * pixel.R;
            green += pixel.G * pixel.G;
            blue += pixel.B * pixel.B;
        }

        return new(Root(red), Root(green), Root(blue));

        byte Root(float sum) => (byte)MathF.Sqrt(sum / pixels.Count);
    }
}
