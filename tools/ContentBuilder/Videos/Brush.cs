/*
 * Wraps a Skia canvas in short calls for filled shapes, strokes and centred texts, with positions
 * in the canvas's current coordinates. Each call makes its own paint, font or effect and disposes
 * it at the end, while the canvas belongs to the caller. Fills go through Paint and strokes
 * through Pen, so smoothing and round ends are set in one place. Only the typefaces outlive a
 * call: all brushes share them.
 */
using System.Collections.Concurrent;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>Draws the shapes and texts of which the videos consist.</summary>
internal sealed class Brush(SKCanvas canvas, Palette colours)
{
    /// <summary>
    /// One typeface for each weight, loaded when first needed and kept. The dictionary allows
    /// brushes on several threads to ask at once.
    /// </summary>
    private static readonly ConcurrentDictionary<FontWeight, SKTypeface> Faces = new();

    public SKCanvas Canvas => canvas;

    public Palette Colours => colours;

    public void Rect(float x, float y, float width, float height, SKColor colour, float radius = 0)
    {
        using var paint = Paint(colour);
        canvas.DrawRoundRect(x, y, width, height, radius, radius, paint);
    }

    /// <summary>Fills a shape with a gradient from top to bottom, or from corner to corner.</summary>
    public void Shade(SKPath shape, SKColor first, SKColor last, bool isSlanted = false)
    {
        // The gradient spans the bounds of the shape. For bounds from (10, 20) to (110, 70) it
        // runs to (10, 70), or to (110, 70) if slanted.
        var bounds = shape.Bounds;
        using var paint = Paint(first);
        using var shader = SKShader.CreateLinearGradient(
            new(bounds.Left, bounds.Top), new(isSlanted ? bounds.Right : bounds.Left, bounds.Bottom), [first, last],
            SKShaderTileMode.Clamp);
        paint.Shader = shader;
        canvas.DrawPath(shape, paint);
    }

    public void Fill(SKPath shape, SKColor colour)
    {
        using var paint = Paint(colour);
        canvas.DrawPath(shape, paint);
    }

    /// <summary>
    /// Dashes are lengths drawn and left out by turns, so they come in pairs; none gives a solid
    /// line. The pen's round ends add half its width at either end of a dash, so a gap has to be
    /// wider than the pen to be seen.
    /// </summary>
    public void Outline(SKPath shape, SKColor colour, float width, params float[] dashes)
    {
        using var paint = Pen(colour, width);
        using var effect = dashes.Length > 0 ? SKPathEffect.CreateDash(dashes, 0) : null;
        paint.PathEffect = effect;
        canvas.DrawPath(shape, paint);
    }

    public void Circle(float x, float y, float radius, SKColor colour)
    {
        using var paint = Paint(colour);
        canvas.DrawCircle(x, y, radius, paint);
    }

    public void Ring(float x, float y, float radius, SKColor colour, float width, params float[] dashes)
    {
        using var paint = Pen(colour, width);
        using var effect = dashes.Length > 0 ? SKPathEffect.CreateDash(dashes, 0) : null;
        paint.PathEffect = effect;
        canvas.DrawCircle(x, y, radius, paint);
    }

    public void Line(float x, float y, float toX, float toY, SKColor colour, float width)
    {
        using var paint = Pen(colour, width);
        canvas.DrawLine(x, y, toX, toY, paint);
    }

    /// <summary>Draws a centred text. Its base line is at y.</summary>
    public void Text(
        string text, float x, float y, float size, SKColor colour, FontWeight weight = FontWeight.Bold)
    {
        using var paint = Paint(colour);
        using var font = Font(size, weight);
        canvas.DrawText(text, x, y, SKTextAlign.Center, font, paint);
    }

    /// <summary>
    /// Measures in bold, the default weight of Text. For a text drawn in another weight the result
    /// would not fit.
    /// </summary>
    public float WidthOf(string text, float size)
    {
        using var font = Font(size, FontWeight.Bold);
        return font.MeasureText(text);
    }

    /// <summary>Draws a text on a rounded background, centred at this point.</summary>
    public void Label(string text, float x, float y, float size, SKColor ground, SKColor colour)
    {
        // Measured in the same weight in which Text draws it below, so that the margins come out
        // even.
        using var font = Font(size, FontWeight.SemiBold);
        // At size 20 the ground is 38 high with corners of 19, which makes its ends half circles.
        // The base line lies 7.2 below the centre, since letters stand on it and would otherwise
        // sit too high.
        var (width, height) = (font.MeasureText(text) + 1.7f * size, 1.9f * size);
        Rect(x - width / 2, y - height / 2, width, height, ground, height / 2);
        Text(text, x, y + 0.36f * size, size, colour, FontWeight.SemiBold);
    }

    /// <summary>Draws the head of an arrow that ends at this point. With 0 degrees, it points to the right.</summary>
    public void ArrowHead(float x, float y, float degrees, float size, SKColor colour, float width)
    {
        // The tip is drawn at the origin, so moving before turning makes the head turn about its
        // tip. Since y grows downwards, 90 degrees points down. Restore keeps this from shifting
        // whatever is drawn next.
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(degrees);
        Line(-size, -size, 0, 0, colour, width);
        Line(-size, size, 0, 0, colour, width);
        canvas.Restore();
    }

    /// <summary>
    /// The caller disposes the font; the typeface in it stays in the shared dictionary.
    /// </summary>
    private static SKFont Font(float size, FontWeight weight) =>
        new(Faces.GetOrAdd(weight, static weight => SKTypeface.FromData(FontFiles.Open(weight))), size)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias,
        };

    private static SKPaint Paint(SKColor colour) => new() { Color = colour, IsAntialias = true };

    private static SKPaint Pen(SKColor colour, float width) => new()
    {
        Color = colour, IsAntialias = true, IsStroke = true, StrokeWidth = width, StrokeCap = SKStrokeCap.Round,
        StrokeJoin = SKStrokeJoin.Round,
    };
}
