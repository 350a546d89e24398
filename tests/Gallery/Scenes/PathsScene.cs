/*
 * Compares shapes drawn by the UI's own path graphics with the same shapes drawn directly by
 * SkiaSharp. Build adds five rows, and Row makes a pair for each: the graphic on the left and, on
 * the right, an Expected graphic that runs a drawing callback. Both sides read the same points,
 * colours and picture, so a visible difference comes from the drawing. The points count y upwards
 * while Skia counts it downwards, so PathOf and Curve turn them over.
 */
using SkiaSharp;
using Tamsil.Graphics;
using static Gallery.Parts;

namespace Gallery;

/// <summary>Polygons and brush strokes on the left, and the same shapes by the drawing library on the right.</summary>
public static class PathsScene
{
    /// <summary>
    /// Both columns use this size, and PathOf scales its corners by it.
    /// </summary>
    private const float Width = 170;
    private const float Height = 130;

    /// <summary>
    /// Corners are fractions of the rectangle with y upwards, so the same array fits a rectangle of
    /// any size.
    /// </summary>
    private static readonly Vector2[] Square = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];
    private static readonly Vector2[] Arrow =
        [new(0, 0.3f), new(0, 0.7f), new(0.5f, 0.7f), new(0.5f, 1), new(1, 0.5f), new(0.5f, 0), new(0.5f, 0.3f)];

    /// <summary>
    /// These are lengths, not fractions: two end points with two control points between them. The
    /// control points may lie outside the height of 130, as 150 and -20 do, since the curve only
    /// bends towards them.
    /// </summary>
    private static readonly Vector2[] Wave = [new(5, 30), new(60, 150), new(110, -20), new(165, 100)];

    private static Colour Blue => Theme.Colour("blue/400");

    private static Colour Red => Theme.Colour("accent1");

    public static SceneObject Build()
    {
        var brush = Dashes();
        // One picture serves the left graphic as its image and the right one as the source of its
        // PNG.
        var picture = Rings();
        return new SceneObject("Paths")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            Text("Drawn", "Caption 1", 20, 12), Text("Expected", "Caption 1", 222, 12),
        }
            .With(Row(
                0, Polygon(Square, 16),
                canvas =>
                {
                    canvas.DrawPath(PathOf(Square), Filled(Blue));
                    canvas.DrawPath(PathOf(Square), Stroked(Red, 16));
                }))
            .With(Row(
                1, Polygon(Arrow, 4),
                canvas =>
                {
                    canvas.DrawPath(PathOf(Arrow), Filled(Blue));
                    canvas.DrawPath(PathOf(Arrow), Stroked(Red, 4));
                }))
            .With(Row(
                2, new PathUI { Points = InRect(Arrow), FillMethod = FillMethod.Complex, Image = picture },
                canvas =>
                {
                    // The texture goes through PNG to become a Skia image. This happens at each
                    // draw, and the using releases the image afterwards.
                    using var image = SKImage.FromEncodedData(picture.Texture.ToPng());
                    // The clip has to be set before the image is drawn, or the image would not be
                    // cut to the arrow.
                    canvas.ClipPath(PathOf(Arrow), antialias: true);
                    // The image is 170 square in an area 130 high. Its top is at (130 - 170) / 2 =
                    // -20, which centres it and leaves 20 over at each end.
                    canvas.DrawImage(
                        image, SKRect.Create(0, (Height - Width) / 2, Width, Width),
                        new SKSamplingOptions(SKFilterMode.Linear));
                }))
            .With(Row(
                3, new BezierPathUI { Points = Wave, StrokeThickness = 16, StrokeBrush = brush, Colour = Blue },
                canvas =>
                {
                    using var paint = Stroked(Blue, 16);
                    // Dashes and gaps of 8 are what a square, half-opaque tile gives when it is
                    // scaled to the stroke's thickness of 16.
                    using var dashes = SKPathEffect.CreateDash([8, 8], 0);
                    paint.PathEffect = dashes;
                    canvas.DrawPath(Curve(), paint);
                }))
            .With(Row(
                4, new BezierPathUI { Points = Wave, StrokeThickness = 24, BeginTint = Red, EndTint = Blue },
                canvas =>
                {
                    // With a shader set, only the alpha of the paint's colour still counts, so
                    // opaque white leaves the gradient as it is.
                    using var paint = Stroked(Colour.White, 24);
                    // The gradient runs straight across from x = 5 to x = 165, the two ends of
                    // Wave, and not along the curve.
                    using var colours = SKShader.CreateLinearGradient(
                        new(5, 0), new(165, 0), [Skia(Red), Skia(Blue)], SKShaderTileMode.Clamp);
                    paint.Shader = colours;
                    canvas.DrawPath(Curve(), paint);
                }));
    }

    private static IEnumerable<SceneObject> Row(int number, Graphic drawn, Action<SKCanvas> expected)
    {
        // Each row takes 130 + 36 = 166, so row 1 starts at 44 + 166 = 210.
        var y = 44 + number * (Height + 36);
        // The pivot moves to the corner where the points have their zero, so the position names
        // the lower edge, y + Height, and the shape still lines up with its partner.
        var place = At(20, y + Height, Width, Height);
        place.Pivot = Vector2.Zero;
        yield return new("Drawn") { place, drawn };
        yield return new("Expected") { At(222, y, Width, Height), new Expected(expected) };
    }

    /// <summary>
    /// Skia centres a stroke on the outline, half inside and half outside, and the extrusion of 0.5
    /// is compared with that.
    /// </summary>
    private static PathUI Polygon(Vector2[] corners, float border) => new()
    {
        Points = InRect(corners), FillMethod = FillMethod.Complex, FillTint = Blue, StrokeTint = Red,
        StrokeWidth = border, StrokeExtrusion = 0.5f,
    };

    /// <summary>
    /// The fractions go into the last two numbers, and the first two stay zero.
    /// </summary>
    private static Vector4[] InRect(Vector2[] corners) => [.. corners.Select(static c => new Vector4(0, 0, c.X, c.Y))];

    private static SKPath PathOf(Vector2[] corners)
    {
        using SKPathBuilder path = new();
        // The corner (0, 0.3) becomes (0, 0.7 * 130) = (0, 91).
        path.AddPoly([.. corners.Select(static c => new SKPoint(c.X * Width, (1 - c.Y) * Height))], close: true);
        return path.Detach();
    }

    private static SKPath Curve()
    {
        using SKPathBuilder path = new();
        // Only y is turned over here, without scaling: (5, 30) becomes (5, 100).
        path.MoveTo(Wave[0].X, Height - Wave[0].Y);
        path.CubicTo(Wave[1].X, Height - Wave[1].Y, Wave[2].X, Height - Wave[2].Y, Wave[3].X, Height - Wave[3].Y);
        return path.Detach();
    }

    private static SKPaint Filled(Colour colour) => new() { IsAntialias = true, Color = Skia(colour) };

    /// <summary>
    /// The high miter limit keeps sharp corners pointed where a lower one could cut them off.
    /// </summary>
    private static SKPaint Stroked(Colour colour, float width) => new()
    {
        IsAntialias = true, Color = Skia(colour), Style = SKPaintStyle.Stroke, StrokeWidth = width, StrokeMiter = 100,
    };

    private static SKColor Skia(Colour colour)
    {
        var (r, g, b, a) = (Colour32)colour;
        return new(r, g, b, a);
    }

    /// <summary>A brush that is half transparent, which gives dashes.</summary>
    private static Sprite Dashes()
    {
        // In each line of the texture, columns 0 to 15 are opaque and 16 to 31 are clear. The
        // texture repeats so that the pattern can go on along a stroke longer than one tile.
        const int size = 32;
        Texture texture = new(size, size) { Wrap = TextureWrap.Repeat };
        texture.SetPixels(
        [
            .. Enumerable.Range(0, size * size)
                .Select(static i => new Colour32(255, 255, 255, (byte)(i % size < size / 2 ? 255 : 0))),
        ]);
        return new(texture);
    }

    private static Sprite Rings()
    {
        const int size = 128;
        Texture texture = new(size, size);
        texture.SetPixels([.. Enumerable.Range(0, size * size).Select(static i =>
        {
            // Distance is measured from (40, 64), left of the middle, so a mirrored picture would
            // be noticed. Pixel 8240 is at (48, 64), 8 away: its hue is 8 / 128 and it falls in
            // the darker band, since bands change every 8.
            var away = new Vector2(i % size - 40, i / size - 64).Length();
            return (Colour32)Colour.FromHsv(away / size % 1, 0.6f, away % 16 < 8 ? 1 : 0.8f);
        })]);
        return new(texture);
    }

    private sealed class Expected(Action<SKCanvas> draw) : Graphic
    {
        protected override void Draw(in DrawArea area) => draw(area.Canvas);
    }
}
