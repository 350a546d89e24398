using SkiaSharp;

namespace Engine;

/// A rounded rectangle with a colour or gradient, a border and a shadow.
public sealed class RoundedImage : Graphic
{
    private static readonly SKPaint Fill = new() { IsAntialias = true };
    private static readonly SKPaint Stroke = new() { IsAntialias = true, Style = SKPaintStyle.Stroke };
    private static readonly SKPaint Shade = new() { IsAntialias = true };

    private readonly GradientFill _fill = new();
    private Radii _radius;
    private Elevation? _shadow;
    private float _border;
    private float _softness;
    private Colour _borderColour = Colour.Black;

    public Radii Radius { get => _radius; set => Set(ref _radius, value); }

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

    public Elevation? Shadow
    {
        get => _shadow;
        set
        {
            _shadow = value;
            MarkOverflow();
        }
    }

    /// The width of a line inside the edge; 0 is none.
    public float Border { get => _border; set => Set(ref _border, value); }

    public Colour BorderColour { get => _borderColour; set => Set(ref _borderColour, value); }

    /// How far the edge fades out.
    public float Softness
    {
        get => _softness;
        set
        {
            _softness = value;
            MarkOverflow();
        }
    }

    protected internal override Padding Overflow =>
        _shadow?.Reach is { } reach
            ? new(
                Math.Max(reach.Left, SoftReach), Math.Max(reach.Top, SoftReach), Math.Max(reach.Right, SoftReach),
                Math.Max(reach.Bottom, SoftReach))
            : new(SoftReach);

    private float SoftReach => _softness * 1.5f;

    protected internal override void Draw(in DrawArea area)
    {
        if (_shadow is not null)
            DrawShadows(area, _shadow);
        if (Colour.A > 0)
            DrawFill(area);
        if (_border > 0)
        {
            var half = Math.Min(_border, Math.Min(area.Width, area.Height) / 2) / 2;
            Stroke.ColorF = area.Apply(_borderColour);
            Stroke.StrokeWidth = half * 2;
            DrawShape(area.Canvas, new(half, half, area.Width - half, area.Height - half), -half, Stroke);
        }
    }

    protected internal override void DestroyStep() => _fill.Forget();

    private void DrawFill(in DrawArea area)
    {
        _fill.Prepare(Fill, Colour, area);
        Fill.MaskFilter = _softness > 0 ? Blurs.Of(_softness / 2) : null;
        DrawShape(area.Canvas, area.Rect, 0, Fill);
    }

    private void DrawShadows(in DrawArea area, Elevation shadow)
    {
        var saved = area.Canvas.Save();
        // Seen through the shape, its shadow would darken it.
        if (Colour.A * area.Alpha < 1 || Gradient is { IsOpaque: false })
        {
            using var shape = Shape(area.Rect, 0);
            area.Canvas.ClipRoundRect(shape, SKClipOperation.Difference, antialias: true);
        }

        foreach (var layer in shadow.Layers)
            DrawShadow(area, layer);
        area.Canvas.RestoreToCount(saved);
    }

    private void DrawShadow(in DrawArea area, Elevation.Layer layer)
    {
        Shade.ColorF = area.Apply(layer.Colour.WithAlpha(layer.Colour.A * Colour.A));
        Shade.MaskFilter = layer.Blur > 0 ? Blurs.Of(layer.Blur / 2) : null;
        var rect = area.Rect;
        rect.Inflate(layer.Spread, layer.Spread);
        rect.Offset(layer.X, layer.Y);
        DrawShape(area.Canvas, rect, layer.Spread, Shade);
    }

    private void DrawShape(SKCanvas canvas, SKRect rect, float grown, SKPaint paint)
    {
        if (!_radius.IsUniform)
        {
            using var shape = Shape(rect, grown);
            canvas.DrawRoundRect(shape, paint);
            return;
        }

        var radius = Corner(_radius.TopLeft, rect, grown);
        if (radius <= 0)
            canvas.DrawRect(rect, paint);
        else
            canvas.DrawRoundRect(rect, radius, radius, paint);
    }

    private SKRoundRect Shape(SKRect rect, float grown)
    {
        SKRoundRect shape = new();
        shape.SetRectRadii(
            rect, [Both(_radius.TopLeft), Both(_radius.TopRight), Both(_radius.BottomRight), Both(_radius.BottomLeft)]);
        return shape;

        SKPoint Both(float radius) => new(Corner(radius, rect, grown), Corner(radius, rect, grown));
    }

    /// The corners keep their middle points when the shape grows.
    private static float Corner(float radius, SKRect rect, float grown) =>
        radius <= 0 ? 0 : Math.Clamp(radius + grown, 0, Math.Min(rect.Width, rect.Height) / 2);

    private void Set<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        MarkPicture();
    }
}
