using SkiaSharp;

namespace Engine;

/// <summary>Draws a line through points, or dots along it. The points are relative to the rectangle's lower left
/// corner.</summary>
public sealed class Line : FilledGraphic
{
    private static readonly SKPaint Paint = new()
    {
        IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round,
    };

    private SKPath? _path;

    public IReadOnlyList<Vector2> Points
    {
        get;
        set
        {
            InvalidatePath();
            SetAndInvalidateBounds(ref field, value);
        }
    } = [];

    /// <summary>Whether the line is a smooth curve.</summary>
    public bool IsSmooth
    {
        get;
        set
        {
            InvalidatePath();
            SetAndInvalidateBounds(ref field, value);
        }
    }

    public float Thickness { get; set => SetAndInvalidateBounds(ref field, value); } = 1;

    /// <summary>If above 0, the line is dotted, with this distance between the centres.</summary>
    public float DotSpacing { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>The colour of the area between the line and the lower edge.</summary>
    public Colour FillColour { get; set => SetAndInvalidate(ref field, value); } = Colour.Clear;

    protected internal override Padding Overflow
    {
        get
        {
            if (Points.Count == 0)
                return default;
            var bounds = Path.Bounds;
            var size = Rect.Size;
            var halfThickness = Thickness / 2;
            // The points have y up, so the bottom of their bounds is the upper edge.
            return new(
                Math.Max(0, halfThickness - bounds.Left), Math.Max(0, halfThickness + bounds.Bottom - size.Y),
                Math.Max(0, halfThickness + bounds.Right - size.X), Math.Max(0, halfThickness - bounds.Top));
        }
    }

    private SKPath Path => _path ??= MakePath();

    protected internal override void DestroyStep()
    {
        InvalidatePath();
        base.DestroyStep();
    }

    protected internal override void Draw(in DrawArea area)
    {
        if (Points.Count == 0)
            return;
        area.Canvas.Translate(0, area.Height);
        area.Canvas.Scale(1, -1);
        if (FillColour.A > 0)
            FillBelow(area);
        PrepareFill(Paint, Colour, area);
        // Points have y up, the colours' shader y down.
        using var colours = Paint.Shader?.WithLocalMatrix(SKMatrix.CreateScale(1, -1, 0, area.Height / 2));
        Paint.Shader = colours;
        Paint.Style = SKPaintStyle.Stroke;
        Paint.StrokeWidth = Thickness;
        // A dot is a dash without length between its round ends.
        using var dots = DotSpacing > 0 ? SKPathEffect.CreateDash([0, DotSpacing], 0) : null;
        Paint.PathEffect = dots;
        area.Canvas.DrawPath(Path, Paint);
        Paint.PathEffect = null;
        Paint.Shader = null;
    }

    private void FillBelow(in DrawArea drawArea)
    {
        using SKPathBuilder below = new(Path);
        below.LineTo(Points[^1].X, 0);
        below.LineTo(Points[0].X, 0);
        below.Close();
        using var area = below.Detach();
        Paint.Style = SKPaintStyle.Fill;
        Paint.ColorF = drawArea.ApplyAlpha(FillColour);
        drawArea.Canvas.DrawPath(area, Paint);
    }

    private SKPath MakePath()
    {
        using SKPathBuilder path = new();
        path.MoveTo(Points[0].X, Points[0].Y);
        for (var i = 1; i < Points.Count; i++)
        {
            var from = Points[i - 1];
            var to = Points[i];
            if (!IsSmooth)
            {
                path.LineTo(to.X, to.Y);
                continue;
            }

            // A Catmull-Rom spline: at each point, the tangent is parallel to the line between its neighbours.
            var leaving = from + (to - Points[Math.Max(0, i - 2)]) / 6;
            var arriving = to - (Points[Math.Min(Points.Count - 1, i + 1)] - from) / 6;
            path.CubicTo(leaving.X, leaving.Y, arriving.X, arriving.Y, to.X, to.Y);
        }

        return path.Detach();
    }

    private void InvalidatePath()
    {
        _path?.Dispose();
        _path = null;
    }
}
