using SkiaSharp;

namespace Engine;

/// <summary>Draws an icon in one colour, in the largest square that fits the rectangle.</summary>
public sealed class Icon : FilledGraphic
{
    private static readonly SKPaint Paint = Paints.Antialiased();

    public IconShape? Shape { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The colour of the area that the lines enclose. By default a pale tint of the line colour.</summary>
    public Colour? FillColour { get; set => SetAndInvalidate(ref field, value); }

    protected internal override void Draw(in DrawArea area)
    {
        if (Shape is null)
            return;
        var size = Math.Min(area.Width, area.Height);
        area.Canvas.Translate((area.Width - size) / 2, (area.Height - size) / 2);
        area.Canvas.Scale(size / IconShape.ViewBoxSize);
        DrawArea square = new(area.Canvas, IconShape.ViewBoxSize, IconShape.ViewBoxSize, area.Alpha);
        if (Shape.FillPath is not null)
        {
            PrepareFill(Paint, FillColour ?? Colour.WithAlpha(Colour.A * IconShape.FillAlpha), square);
            area.Canvas.DrawPath(Shape.FillPath, Paint);
        }

        PrepareFill(Paint, Colour, square);
        area.Canvas.DrawPath(Shape.Path, Paint);
    }
}
