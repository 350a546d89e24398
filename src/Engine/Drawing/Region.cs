namespace Engine;

/// <summary>A part of a picture, from its lower left corner, in pixels or in fractions of the picture.</summary>
public readonly record struct Region(float X, float Y, float Width, float Height)
{
    public static readonly Region Whole = new(0, 0, 1, 1);

    public Vector2 Size => new(Width, Height);
}
