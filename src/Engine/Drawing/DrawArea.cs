using SkiaSharp;

namespace Engine;

/// <summary>Where a graphic draws: its canvas is moved so that the rectangle's upper left corner is the origin and y
/// grows downwards. Alpha is what the groups above allow.</summary>
public readonly record struct DrawArea(SKCanvas Canvas, float Width, float Height, float Alpha)
{
    public SKRect Rect => new(0, 0, Width, Height);

    public SKColorF Apply(Colour colour) => new(colour.R, colour.G, colour.B, colour.A * Alpha);
}
