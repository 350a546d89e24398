namespace Engine;

/// <summary>A part of a texture that is shown as one picture.</summary>
public sealed class Sprite
{
    public Sprite(Texture texture, Region? part = null)
    {
        Texture = texture;
        Part = part ?? new(0, 0, texture.Width, texture.Height);
    }

    public string Name { get; set; } = "";

    public Texture Texture { get; }

    /// <summary>The region of the texture, in pixels.</summary>
    public Region Part { get; }

    /// <summary>The pivot, as a fraction of the region.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);

    /// <summary>The border that isn't stretched, in pixels.</summary>
    public Padding Border { get; init; }

    /// <summary>Pixels per unit of the rectangle that shows it.</summary>
    public float PixelsPerUnit { get; init; } = 1;
}
