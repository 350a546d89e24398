/*
 * Draws a scaled copy of the shape's path, first filled and then stroked, so the line covers the
 * edge of the fill. Both paints are static and shared by all instances, so Draw sets the colour
 * and width before each use.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Draws a shape stretched over the rectangle, filled, outlined, or both.</summary>
public sealed class Outline : FilledGraphic
{
    private static readonly SKPaint Fill = new() { IsAntialias = true };
    private static readonly SKPaint Stroke = new()
    {
        IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeJoin = SKStrokeJoin.Round,
    };

    public OutlineShape? Shape { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The width of the line, half inside and half outside the shape.</summary>
    public float Border { get; set => SetAndInvalidateBounds(ref field, value); }

    public Colour BorderColour { get; set => SetAndInvalidate(ref field, value); } = Colour.Black;

    /// <summary>
    /// The line is centred on the path, so a Border of 6 reaches 3 beyond each side.
    /// </summary>
    protected internal override Padding Overflow => new(Border / 2);

    protected internal override void Draw(in DrawArea area)
    {
        if (Shape is null || area.Width <= 0 || area.Height <= 0)
            return;
        using SKPath path = new(Shape.Path);
        // Each axis has its own factor: a 10 by 10 shape in a 40 by 20 area is stretched by 4 and
        // 2. Scaling the path and not the canvas keeps the line equally wide all around.
        path.Transform(SKMatrix.CreateScale(area.Width / Shape.Size.X, area.Height / Shape.Size.Y));
        if (Colour.A > 0)
        {
            PrepareFill(Fill, Colour, area);
            area.Canvas.DrawPath(path, Fill);
        }

        if (Border <= 0)
            return;
        Stroke.ColorF = area.ApplyAlpha(BorderColour);
        Stroke.StrokeWidth = Border;
        area.Canvas.DrawPath(path, Stroke);
    }
}
