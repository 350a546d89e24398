namespace Orvo.Core.Extensions;

// Average colours, computed as the root mean square. Unreadable textures give transparent black.
public static partial class SceneObjectExtensions
{
    private static readonly Colour32 TransparentBlack = new(0, 0, 0, 0);

    /// <summary>Returns the average colour, computed from the texture's smallest mipmap level.</summary>
    public static Colour32 GetAverageColor(this Texture? texture) =>
        texture is { IsReadable: true } ? Average(texture.GetPixels(texture.Levels - 1)) : TransparentBlack;

    /// <summary>Returns the average colour of an area in pixels, from the lower left corner.</summary>
    public static Colour32 GetAverageColor(this Texture? texture, Region area)
    {
        if (texture is not { IsReadable: true })
            return TransparentBlack;
        var pixels = texture.GetPixels();
        List<Colour32> inArea = [];
        for (var y = Math.Max(0, (int)area.Y); y < Math.Min(area.Y + area.Height, texture.Height); y++)
        {
            for (var x = Math.Max(0, (int)area.X); x < Math.Min(area.X + area.Width, texture.Width); x++)
                inArea.Add(pixels[x + y * texture.Width]);
        }

        return Average(inArea);
    }

    /// <summary>Returns the average colour of the sprite.</summary>
    /// <param name="atlased">Whether the texture also contains other sprites.</param>
    public static Colour32 GetAverageColor(this Sprite sprite, bool atlased = false) =>
        atlased ? sprite.Texture.GetAverageColor(sprite.Part) : sprite.Texture.GetAverageColor();

    /// <summary>Returns the average colour of a part of the sprite.</summary>
    public static Colour32 GetAverageColor(this Sprite sprite, Region subregion)
    {
        var spriteArea = sprite.Part;
        var left = Math.Max(0, subregion.X);
        var bottom = Math.Max(0, subregion.Y);
        var (right, top) = (
            Math.Min(spriteArea.Width, subregion.X + subregion.Width),
            Math.Min(spriteArea.Height, subregion.Y + subregion.Height));
        return sprite.Texture.GetAverageColor(
            new(spriteArea.X + left, spriteArea.Y + bottom, right - left, top - bottom));
    }

    public static Colour32 GetAverageColor(this Image? image, bool atlased = false) =>
        image?.Sprite?.GetAverageColor(atlased) ?? TransparentBlack;

    private static Colour32 Average(IReadOnlyList<Colour32> pixels)
    {
        if (pixels.Count == 0)
            return TransparentBlack;
        var red = 0f;
        var green = 0f;
        var blue = 0f;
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
