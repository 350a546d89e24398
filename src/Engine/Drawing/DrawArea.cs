using SkiaSharp;

namespace Engine;

/// <summary>The canvas and size for drawing a graphic. The origin is the rectangle's upper left corner, and y points
/// down.</summary>
/// <param name="Alpha">The opacity that the groups above the graphic give it.</param>
public readonly record struct DrawArea(SKCanvas Canvas, float Width, float Height, float Alpha)
{
    public SKRect Rect => new(0, 0, Width, Height);

    public SKColorF ApplyAlpha(Colour colour) => new(colour.R, colour.G, colour.B, colour.A * Alpha);
}
