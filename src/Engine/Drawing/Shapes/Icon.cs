using SkiaSharp;

namespace Engine;

/// An icon in one colour, as large as the shorter side of its rectangle.
public sealed class Icon : Graphic
{
    private static readonly SKPaint Paint = new() { IsAntialias = true };
    private readonly GradientFill _fill = new();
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

    /// In place of the plain colour, whose alpha still holds.
    public Gradient? Gradient
    {
        get => _fill.Gradient;
        set
        {
            _fill.Gradient = value;
            MarkPicture();
        }
    }

    protected internal override void DestroyStep() => _fill.Forget();

    protected internal override void Draw(in DrawArea area)
    {
        if (_shape is null)
            return;
        var size = Math.Min(area.Width, area.Height);
        area.Canvas.Translate((area.Width - size) / 2, (area.Height - size) / 2);
        area.Canvas.Scale(size / IconShape.Units);
        DrawArea square = new(area.Canvas, IconShape.Units, IconShape.Units, area.Alpha);
        if (_shape.Soft is not null)
        {
            _fill.Prepare(Paint, Colour.WithAlpha(Colour.A * IconShape.SoftAlpha), square);
            area.Canvas.DrawPath(_shape.Soft, Paint);
        }

        _fill.Prepare(Paint, Colour, square);
        area.Canvas.DrawPath(_shape.Path, Paint);
    }
}
