namespace Engine;

/// A part of a texture that is shown as one picture.
public sealed class Sprite
{
    public Sprite(Texture texture, Region? part = null)
    {
        Texture = texture;
        Part = part ?? new(0, 0, texture.Width, texture.Height);
    }

    public string Name { get; set; } = "";

    public Texture Texture { get; }

    /// In pixels of the texture.
    public Region Part { get; }

    /// As a fraction of the part.
    public Vector2 Pivot { get; init; } = new(0.5f);

    /// In pixels: what keeps its size when the picture is stretched.
    public Padding Border { get; init; }

    /// Pixels for each unit of the rectangle that shows it.
    public float Density { get; init; } = 1;
}
