using SkiaSharp;

namespace Engine;

/// <summary>Caches pictures of shadows, because blurring takes longer than everything else about a shape. Between the
/// corners a shadow is uniform, so one picture can be stretched for shapes of all sizes.</summary>
internal sealed class ShadowCache : IDisposable
{
    /// <summary>The number of cached scales per doubling. Scaled shapes would otherwise need a new picture in each
    /// frame, and such a small difference in softness can't be seen.</summary>
    private const float StepsPerDoubling = 7;

    /// <summary>Shadows that extend further than this, in pixels, are so soft that half the resolution is
    /// enough.</summary>
    private const float HalfResolutionReach = 64;

    /// <summary>The size of the cache in pixels, enough for many pages. On large surfaces it can have as many pixels as
    /// the surface.</summary>
    private const long MaxPixels = 2_000_000;

    private static readonly SKPaint Paint = new();

    private readonly Dictionary<Key, CachedShadow> _pictures = [];
    private long _pixels;

    /// <summary>Identifies a picture: the shape without its uniform parts, in pixels.</summary>
    private readonly record struct Key(Elevation Shadow, CornerRadius Radius, float Width, float Height, float Scale);

    private readonly record struct CachedShadow(SKImage Image, SKLattice Parts);

    /// <summary>Draws a shadow, aligned to whole pixels unless the shape is turned.</summary>
    /// <param name="draw">Draws the shadow itself, when the cache has no picture of it or can't use one.</param>
    public void Draw(in DrawArea area, Elevation shadow, CornerRadius radius, float alpha, Action<DrawArea> draw)
    {
        var matrix = area.Canvas.TotalMatrix;
        if (matrix is not { SkewX: 0, SkewY: 0, ScaleX: > 0 } || matrix.ScaleY != matrix.ScaleX)
        {
            draw(area with { Alpha = alpha });
            return;
        }

        var resolution = shadow.MaxReach * matrix.ScaleX > HalfResolutionReach ? 0.5f : 1;
        var exactScale = matrix.ScaleX * resolution;
        // The small addition keeps rounding errors from choosing the next smaller step.
        var scale = MathF.Pow(2, MathF.Floor(MathF.Log2(exactScale) * StepsPerDoubling + 0.01f) / StepsPerDoubling);
        var reach = (int)MathF.Ceiling(shadow.MaxReach * scale);
        var width = area.Width * scale;
        var height = area.Height * scale;
        var corner = reach + (int)MathF.Ceiling(Math.Min(radius.Max * scale, Math.Min(width, height) / 2));
        Key key = new(shadow, radius, LengthWithoutMiddle(width, corner), LengthWithoutMiddle(height, corner), scale);
        if (!_pictures.TryGetValue(key, out var cached))
            cached = Create(key, reach, corner, draw);
        var saved = area.Canvas.Save();
        area.Canvas.SetMatrix(SKMatrix.CreateScaleTranslation(
            1 / resolution, 1 / resolution, MathF.Round(matrix.TransX) - reach / resolution,
            MathF.Round(matrix.TransY) - reach / resolution));
        Paint.ColorF = new(0, 0, 0, alpha);
        area.Canvas.DrawImageLattice(
            cached.Image, cached.Parts,
            SKRect.Create(
                cached.Image.Width + MathF.Round(area.Width * exactScale - key.Width),
                cached.Image.Height + MathF.Round(area.Height * exactScale - key.Height)),
            SKFilterMode.Nearest, Paint);
        area.Canvas.RestoreToCount(saved);
    }

    public void Dispose()
    {
        foreach (var picture in _pictures.Values)
            picture.Image.Dispose();
        _pictures.Clear();
        _pixels = 0;
    }

    /// <summary>Returns the length of a side without its uniform part, of which one pixel is kept.</summary>
    private static float LengthWithoutMiddle(float length, int corner) =>
        // Rounded to half pixels, so that shapes of nearly the same size share a picture.
        MathF.Round(2 * (length - Math.Max(0, (int)length - 2 * corner - 1))) / 2;

    private CachedShadow Create(in Key key, int reach, int corner, Action<DrawArea> draw)
    {
        SKSizeI size = new(
            (int)MathF.Ceiling(key.Width) + 2 * reach, (int)MathF.Ceiling(key.Height) + 2 * reach);
        // Animated sizes would fill the cache.
        if (_pixels > Math.Max(MaxPixels, (long)Stage.Running.Surface.Width * Stage.Running.Surface.Height))
            Dispose();
        _pixels += size.Width * size.Height;
        using var surface = OffScreenSurface.Create(size.Width, size.Height);
        surface.Canvas.Translate(reach, reach);
        surface.Canvas.Scale(key.Scale);
        draw(new(surface.Canvas, key.Width / key.Scale, key.Height / key.Scale, 1));
        return _pictures[key] = new(surface.Snapshot(), new()
        {
            XDivs = [reach + corner, reach + corner + 1], YDivs = [reach + corner, reach + corner + 1],
        });
    }
}
