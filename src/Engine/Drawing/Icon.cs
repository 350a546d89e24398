/*
 * Moves and scales the canvas so that a shape's own units fill a centred square, then draws the
 * soft path, if any, beneath the main one.
 */
using SkiaSharp;

namespace Engine;

/// An icon in one colour, as large as the shorter side of its rectangle.
public sealed class Icon : Graphic
{
    private static readonly SKPaint Paint = new() { IsAntialias = true };
    private IconShape? _shape;

    public IconShape? Shape
    {
        get => _shape;
        set
        {
            _shape = value;
            MarkPicture();
        }
    }

    protected internal override void Draw(in DrawArea area)
    {
        if (_shape is null)
            return;
        var size = Math.Min(area.Width, area.Height);
        // This comes before the scaling, so it counts in units of the area: 100 by 40 moves by
        // (30, 0).
        area.Canvas.Translate((area.Width - size) / 2, (area.Height - size) / 2);
        area.Canvas.Scale(size / IconShape.Units);
        if (_shape.Soft is not null)
        {
            Paint.ColorF = area.Apply(Colour.WithAlpha(Colour.A * IconShape.SoftAlpha));
            area.Canvas.DrawPath(_shape.Soft, Paint);
        }

        Paint.ColorF = area.Apply(Colour);
        area.Canvas.DrawPath(_shape.Path, Paint);
    }
}
