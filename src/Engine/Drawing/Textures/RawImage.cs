namespace Engine;

/// <summary>Draws a texture, or a part of it, stretched over the rectangle.</summary>
public sealed class RawImage : Graphic
{
    public Texture? Texture { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The visible part, in fractions of the texture. Beyond 0 and 1 the texture is continued as its wrap mode
    /// says.</summary>
    public Region Part { get; set => SetAndInvalidate(ref field, value); } = Region.Whole;

    protected internal override int StyleVersion => base.StyleVersion + (Texture?.Version ?? 0);

    protected internal override void Draw(in DrawArea area)
    {
        if (Texture is null)
            return;
        var size = new Vector2(Texture.Width, Texture.Height);
        Region part = new(Part.X * size.X, Part.Y * size.Y, Part.Width * size.X, Part.Height * size.Y);
        area.Draw(Texture, part, area.Rect, Colour);
    }
}
