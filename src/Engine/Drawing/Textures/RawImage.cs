namespace Engine;

/// Shows a texture, or a part of it, stretched over the rectangle.
public sealed class RawImage : Graphic
{
    private Texture? _texture;
    private Region _part = Region.Whole;

    public Texture? Texture
    {
        get => _texture;
        set
        {
            _texture = value;
            MarkPicture();
        }
    }

    /// As fractions of the texture. Beyond 0 and 1 it goes on as its wrap says.
    public Region Part
    {
        get => _part;
        set
        {
            _part = value;
            MarkPicture();
        }
    }

    protected internal override int LookVersion => base.LookVersion + (_texture?.Version ?? 0);

    protected internal override void Draw(in DrawArea area)
    {
        if (_texture is null)
            return;
        var size = new Vector2(_texture.Width, _texture.Height);
        Region part = new(_part.X * size.X, _part.Y * size.Y, _part.Width * size.X, _part.Height * size.Y);
        area.Draw(_texture, part, area.Rect, Colour);
    }
}
