using SkiaSharp;

namespace Engine;

/// Any shape, stretched over the rectangle: filled, with a line around it, or both.
public sealed class Outline : Graphic
{
    private static readonly SKPaint Fill = new() { IsAntialias = true };
    private static readonly SKPaint Stroke = new()
    {
        IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeJoin = SKStrokeJoin.Round,
    };

    private readonly GradientFill _fill = new();
    private OutlineShape? _shape;
    private float _border;
    private Colour _borderColour = Colour.Black;

    public OutlineShape? Shape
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

    /// The width of a line along the edge, half inside and half outside; 0 is none.
    public float Border
    {
        get => _border;
        set
        {
            _border = value;
            MarkOverflow();
        }
    }

    public Colour BorderColour
    {
        get => _borderColour;
        set
        {
            _borderColour = value;
            MarkPicture();
        }
    }

    protected internal override Padding Overflow => new(_border / 2);

    protected internal override void DestroyStep() => _fill.Forget();

    protected internal override void Draw(in DrawArea area)
    {
        if (_shape is null || area.Width <= 0 || area.Height <= 0)
            return;
        using SKPath path = new(_shape.Path);
        path.Transform(SKMatrix.CreateScale(area.Width / _shape.Size.X, area.Height / _shape.Size.Y));
        if (Colour.A > 0)
        {
            _fill.Prepare(Fill, Colour, area);
            area.Canvas.DrawPath(path, Fill);
        }

        if (_border <= 0)
            return;
        Stroke.ColorF = area.Apply(_borderColour);
        Stroke.StrokeWidth = _border;
        area.Canvas.DrawPath(path, Stroke);
    }
}
