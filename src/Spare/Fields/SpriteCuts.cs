namespace Engine;

/// <summary>How a sprite is stretched over a rectangle.</summary>
public enum GraphicLayoutMode
{
    Stretch,

    /// <summary>All of the sprite is visible, with space beside it.</summary>
    Fit,

    /// <summary>The rectangle is filled, and the rest of the sprite is cut off.</summary>
    Cover,

    /// <summary>The corners aren't stretched.</summary>
    NineSlice,
}

/// <summary>A position along a side of the rectangle, and the sprite's pixel there.</summary>
internal readonly record struct Slice(float Coordinate, float TexCoord);

/// <summary>Maps a sprite to a rectangle by cuts in both directions. Between two cuts it is stretched evenly.</summary>
/// <param name="Scale">The size of the sprite's pixels in units.</param>
internal readonly record struct SpriteCuts(Slice[] Horizontal, Slice[] Vertical, float Scale)
{
    /// <summary>Creates the cuts.</summary>
    /// <param name="margin">The part of a distance field that extends beyond the rectangle, relative to the width of
    /// the shape.</param>
    public static SpriteCuts GenerateCuts(
        GraphicLayoutMode mode, Sprite? sprite, Vector2 min, Vector2 size, float cornerRadius, float margin)
    {
        if (sprite is null)
            return CreateEven(min, size, Vector2.Zero, Vector2.Zero, 1);
        var pixels = sprite.Part.Size;
        switch (mode)
        {
            case GraphicLayoutMode.NineSlice when cornerRadius > 0 && sprite.Border != default:
                return CreateNineSlice(sprite, min, size, cornerRadius, pixels.X * margin * cornerRadius);
            case GraphicLayoutMode.Stretch or GraphicLayoutMode.NineSlice:
                return CreateCentred(Vector2.One);
            case GraphicLayoutMode.Fit or GraphicLayoutMode.Cover:
                var spriteAspect = pixels.X / pixels.Y;
                var rectAspect = size.X / size.Y;
                var isShownByHeight = (spriteAspect <= rectAspect) == (mode == GraphicLayoutMode.Fit);
                return CreateCentred(
                    isShownByHeight ? new(rectAspect / spriteAspect, 1) : new(1, spriteAspect / rectAspect));
            default:
                // Only reached with an invalid number.
                throw new NotImplementedException($"Unknown stretch behavior {mode}");
        }

        // Shows the middle of the sprite, with this fraction of its size.
        SpriteCuts CreateCentred(Vector2 part) => CreateEven(
            min, size, pixels / 2 - part * pixels / 2, pixels / 2 + part * pixels / 2,
            size.Length() / (part * pixels).Length());
    }

    /// <summary>Returns the pixel at a position. Outside the cuts it is the outermost one.</summary>
    public static float Interp(float position, Slice[] cuts)
    {
        var previous = cuts[0];
        foreach (var cut in cuts)
        {
            if (cut.Coordinate > position)
            {
                var distance = cut.Coordinate - previous.Coordinate;
                var fraction = distance == 0 ? 0 : Math.Clamp((position - previous.Coordinate) / distance, 0, 1);
                return previous.TexCoord + (cut.TexCoord - previous.TexCoord) * fraction;
            }

            previous = cut;
        }

        return previous.TexCoord;
    }

    /// <summary>Returns the position in the texture, as a fraction of the texture's size.</summary>
    public Vector2 UvAt(Vector2 position, Sprite? sprite) =>
        SpriteToUv(sprite, Interp(position.X, Horizontal), Interp(position.Y, Vertical));

    public SpriteCuts MovedBy(Vector2 offset) => this with
    {
        Horizontal = [.. Horizontal.Select(c => c with { Coordinate = c.Coordinate + offset.X })],
        Vertical = [.. Vertical.Select(c => c with { Coordinate = c.Coordinate + offset.Y })],
    };

    private static Vector2 SpriteToUv(Sprite? sprite, float u, float v) => sprite is null
        ? Vector2.Zero
        : new((sprite.Part.X + u) / sprite.Texture.Width, (sprite.Part.Y + v) / sprite.Texture.Height);

    private static SpriteCuts CreateEven(Vector2 min, Vector2 size, Vector2 first, Vector2 last, float scale) => new(
        [new(min.X, first.X), new(min.X + size.X, last.X)], [new(min.Y, first.Y), new(min.Y + size.Y, last.Y)], scale);

    private static SpriteCuts CreateNineSlice(Sprite sprite, Vector2 min, Vector2 size, float radius, float margin)
    {
        var pixels = sprite.Part.Size;
        var border = sprite.Border;
        var max = min + size;
        return new(
            Side(min.X, max.X, border.Left, border.Right, pixels.X),
            Side(min.Y, max.Y, border.Bottom, border.Top, pixels.Y),
            radius / (border.Left > 0 ? border.Left : Math.Max(border.Right, Math.Max(border.Bottom, border.Top))));

        Slice[] Side(float from, float to, float before, float after, float length) => Sorted(
            new(from - GetOverhang(before), 0), new(from + radius, before), new(to - radius, length - after),
            new(to + GetOverhang(after), length));

        // Sides without a border don't extend.
        float GetOverhang(float side) => side > 0 ? margin / side : 0;
    }

    private static Slice[] Sorted(params Slice[] cuts) => [.. cuts.OrderBy(static c => c.Coordinate)];
}
