/*
 * Paints up to three layers in a fixed order: the shadows, the fill over them and the border on
 * top. Each reaches DrawShape with a rectangle and the amount by which it was grown or shrunk,
 * from which the corner radii are adapted. The paints are static and shared by all instances, so
 * each step sets what it needs before it draws. Shadows take a detour through ShadowCache, which
 * calls DrawLayers back when it can't use a cached picture.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Draws a rounded rectangle with a colour or gradient, a border and a shadow, but without a
/// picture.</summary>
public class RoundedImage : FilledGraphic
{
    private static readonly SKPaint Fill = Paints.Antialiased();
    private static readonly SKPaint Stroke = Paints.Antialiased(SKPaintStyle.Stroke);
    private static readonly SKPaint ShadowPaint = Paints.Antialiased();

    public CornerRadius Radius { get; set => SetAndInvalidate(ref field, value); }

    /// <summary>
    /// Overflow depends on the shadow's reach, so a change affects the bounds and not only the
    /// picture.
    /// </summary>
    public Elevation? Shadow { get; set => SetAndInvalidateBounds(ref field, value); }

    /// <summary>The width of the line inside the edge.</summary>
    public float Border { get; set => SetAndInvalidate(ref field, value); }

    public Colour BorderColour { get; set => SetAndInvalidate(ref field, value); } = Colour.Black;

    /// <summary>The distance over which the edge fades out.</summary>
    public float Softness { get; set => SetAndInvalidateBounds(ref field, value); }

    /// <summary>
    /// Takes the larger reach on each side, since the shadow and the soft edge overlap and don't
    /// add up. With a Softness of 4 and a shadow reaching 10 down and 2 up, the bottom gets 10 and
    /// the top 6.
    /// </summary>
    protected internal override Padding Overflow =>
        Shadow?.Reach is { } reach
            ? new(
                Math.Max(reach.Left, SoftReach), Math.Max(reach.Top, SoftReach), Math.Max(reach.Right, SoftReach),
                Math.Max(reach.Bottom, SoftReach))
            : new(SoftReach);

    /// <summary>How far the soft edge reaches beyond the rectangle.</summary>
    private float SoftReach => Softness * 1.5f;

    protected internal override void Draw(in DrawArea area)
    {
        if (area.Width <= 0 || area.Height <= 0)
            return;
        if (Shadow is not null)
            DrawShadows(area, Shadow);
        if (Colour.A > 0)
            DrawFill(area);
        if (Border > 0)
        {
            // Limits the border to half the shorter side, where opposite lines meet. In a 100 by
            // 20 area, a Border of 30 becomes 10, so half is 5.
            var half = Math.Min(Border, Math.Min(area.Width, area.Height) / 2) / 2;
            Stroke.ColorF = area.ApplyAlpha(BorderColour);
            Stroke.StrokeWidth = half * 2;
            // A stroke is centred on its path, so moving the path inwards by half the width puts
            // the outer edge on the rectangle's edge.
            DrawShape(area.Canvas, new(half, half, area.Width - half, area.Height - half), -half, Stroke);
        }
    }

    private protected virtual void DrawFill(in DrawArea area)
    {
        PrepareFill(Fill, Colour, area);
        FillShape(area, Fill);
    }

    private protected void FillShape(in DrawArea area, SKPaint paint)
    {
        // Also sets null, or the blur of a shape drawn earlier with this paint would remain.
        paint.MaskFilter = Softness > 0 ? BlurFilterCache.Get(Softness / 2) : null;
        // Ends below the border, or its colour would show at the outer edge.
        var inset = Softness > 0 || BorderColour.A < 1
            ? 0
            : Math.Min(Border, Math.Min(area.Width, area.Height) / 2) / 2;
        var rect = area.Rect;
        rect.Inflate(-inset, -inset);
        DrawShape(area.Canvas, rect, -inset, paint);
    }

    private void DrawShadows(in DrawArea area, Elevation shadow)
    {
        // The clip below must end with the shadows, or it would cut away the fill and border too.
        var saved = area.Canvas.Save();
        // A shadow would show through a translucent shape, and darken it.
        if (Colour.A * area.Alpha < 1 || Gradient is { IsOpaque: false })
        {
            using var shape = CreateShape(area.Rect, 0);
            area.Canvas.ClipRoundRect(shape, SKClipOperation.Difference, antialias: true);
        }

        // The shadow fades together with the fill, as its alpha includes Colour.A.
        Stage.GetState<ShadowCache>().Draw(area, shadow, Radius, Colour.A * area.Alpha, DrawLayers);
        area.Canvas.RestoreToCount(saved);
    }

    /// <summary>
    /// The area can belong to a small off-screen picture with an alpha of 1, so everything here is
    /// measured from the parameter and not from the graphic's own size.
    /// </summary>
    private void DrawLayers(DrawArea area)
    {
        foreach (var layer in Shadow?.Layers ?? [])
        {
            ShadowPaint.ColorF = area.ApplyAlpha(layer.Colour);
            ShadowPaint.MaskFilter = layer.Blur > 0 ? BlurFilterCache.Get(layer.Blur / 2) : null;
            var rect = area.Rect;
            rect.Inflate(layer.Spread, layer.Spread);
            rect.Offset(layer.X, layer.Y);
            DrawShape(area.Canvas, rect, layer.Spread, ShadowPaint);
        }
    }

    private void DrawShape(SKCanvas canvas, SKRect rect, float spread, SKPaint paint)
    {
        if (!Radius.IsUniform)
        {
            using var shape = CreateShape(rect, spread);
            canvas.DrawRoundRect(shape, paint);
            return;
        }

        // Corners keep their centres: a radius of 8 becomes 11 with a spread of 3, and 6 with -2.
        // A radius of 0 stays 0, so square corners remain square in spread shadows.
        var radius = SpreadRadius(Radius.TopLeft, rect, spread);
        if (radius <= 0)
            canvas.DrawRect(rect, paint);
        else
            canvas.DrawRoundRect(rect, radius, radius, paint);
    }

    private SKRoundRect CreateShape(SKRect rect, float spread)
    {
        SKRoundRect shape = new();
        shape.SetRectRadii(
            rect, [Both(Radius.TopLeft), Both(Radius.TopRight), Both(Radius.BottomRight), Both(Radius.BottomLeft)]);
        return shape;

        SKPoint Both(float radius) => new(SpreadRadius(radius, rect, spread), SpreadRadius(radius, rect, spread));
    }

    /// <summary>Returns the radius of a grown shape, whose corners have the same centres.</summary>
    private static float SpreadRadius(float radius, SKRect rect, float spread) =>
        radius <= 0 ? 0 : Math.Clamp(radius + spread, 0, Math.Min(rect.Width, rect.Height) / 2);
}
