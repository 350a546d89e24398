using SkiaSharp;

namespace Engine;

/// <summary>The pixels of an <see cref="SdfImage"/> at a certain scale. They are kept, since computing them is
/// slow.</summary>
internal sealed class RenderedSdfImage : IDisposable
{
    /// <summary>The maximum number of pixels. Larger pictures are drawn at a lower resolution.</summary>
    private const float MaxPixels = 8_000_000;

    private static readonly SKPaint Paint = new() { Color = SKColors.White };

    private readonly SKSurface _surface;
    private readonly Vector2 _scale;
    private readonly SKPointI _origin;

    public RenderedSdfImage(SdfImage image, Material material, SKImage field, Vector2 scale)
    {
        var size = image.Rect.Size;
        var overflow = image.VisibleOverflow;
        _scale = scale * MathF.Min(1, MathF.Sqrt(MaxPixels / (size.X * size.Y * scale.X * scale.Y)));
        // Aligned to whole pixels, so that straight edges stay sharp.
        _origin = new(RoundUp(overflow.Left * _scale.X), RoundUp(overflow.Top * _scale.Y));
        _surface = OffScreenSurface.Create(
            _origin.X + RoundUp((size.X + overflow.Right) * _scale.X),
            _origin.Y + RoundUp((size.Y + overflow.Bottom) * _scale.Y));
        var canvas = _surface.Canvas;
        canvas.Translate(_origin.X, _origin.Y);
        canvas.Scale(_scale.X, -_scale.Y);
        canvas.Translate(-image.Rect.Min.X, -image.Rect.Max.Y);
        DrawImage(image, canvas);
        new SdfEdgeRenderer(image, material, field, (_scale.X + _scale.Y) / 2).Apply(_surface, canvas.TotalMatrix);
    }

    /// <summary>Draws the picture from the upper left corner of the rectangle, aligned to pixels unless it is
    /// rotated.</summary>
    public void Draw(SKCanvas canvas, SKPaint paint)
    {
        var matrix = canvas.TotalMatrix;
        if (matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 } && matrix.ScaleX == _scale.X)
        {
            canvas.ResetMatrix();
            canvas.Translate(MathF.Round(matrix.TransX), MathF.Round(matrix.TransY));
            _surface.Draw(canvas, new SKPoint(-_origin.X, -_origin.Y), new(SKFilterMode.Nearest), paint);
            return;
        }

        canvas.Scale(1 / _scale.X, 1 / _scale.Y);
        _surface.Draw(canvas, new SKPoint(-_origin.X, -_origin.Y), new(SKFilterMode.Linear), paint);
    }

    public void Dispose() => _surface.Dispose();

    private static int RoundUp(float length) => (int)MathF.Ceiling(length);

    private static void DrawImage(SdfImage image, SKCanvas canvas)
    {
        if (image.Image is not { } sprite || sprite.Texture.GetImage(0) is not { } pixels)
            return;

        // Other sprites of the texture don't belong to the picture.
        var part = sprite.Part;
        var top = pixels.Height - part.Y - part.Height;
        using var spritePixels = pixels.Subset(
            SKRectI.Create((int)part.X, (int)top, (int)part.Width, (int)part.Height));
        var corners = image.Mesh.Vertices.Select(v => Pixel(v)).ToList();
        using var shader = spritePixels.ToShader(
            GetTileMode(corners.Min(static c => c.X), corners.Max(static c => c.X), part.Width),
            GetTileMode(corners.Min(static c => c.Y), corners.Max(static c => c.Y), part.Height),
            sprite.Texture.Sampling);
        Paint.Shader = shader;
        image.Mesh.Draw(canvas, Paint, Pixel);
        Paint.Shader = null;

        SKPoint Pixel(Vertex corner) => pixels.PixelAt(corner.Uv0.X, corner.Uv0.Y) - new SKPoint(part.X, top);

        // Beside a picture that is smaller than the rectangle, nothing is drawn.
        static SKShaderTileMode GetTileMode(float least, float most, float size) =>
            least < -0.5f || most > size + 0.5f ? SKShaderTileMode.Decal : SKShaderTileMode.Clamp;
    }
}
