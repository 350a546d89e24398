using SkiaSharp;

namespace Engine;

/// Pictures of shadows, for those that are drawn again and again: to blur one takes longer than all else about its
/// shape.
internal sealed class KeptShadows : IDisposable
{
    private const int MostKnown = 1000;

    /// In frames. A video shows another picture in every second or third.
    private const int Soon = 10;

    /// From one size of blurs to the next.
    private const float Step = 0.03f;

    private static readonly SKPaint Paint = new();

    private readonly Dictionary<Key, Kept> _pictures = [];
    private long _pixels;

    /// There is no image before the shadow is soon drawn again: what grows or shrinks has another one in each frame,
    /// and may do so again and again. The corner is that of the shape, in pixels of the image.
    private readonly record struct Kept(long Frame, SKImage? Image = null, SKPointI Corner = default);

    private readonly record struct Key(Elevation Shadow, Radii Radius, float Width, float Height, float Scale);

    /// Where the shape isn't turned, its shadow stands on whole pixels, kept or not.
    /// <param name="draw">Draws the shadow as strong as its area says.</param>
    public void Draw(in DrawArea area, Elevation shadow, Radii radius, float alpha, Action<DrawArea> draw)
    {
        var place = area.Canvas.TotalMatrix;
        var isUpright = place is { SkewX: 0, SkewY: 0, ScaleX: > 0 } && place.ScaleY == place.ScaleX;
        var saved = area.Canvas.Save();
        if (isUpright)
        {
            (place.TransX, place.TransY) = (MathF.Round(place.TransX), MathF.Round(place.TransY));
            area.Canvas.SetMatrix(place);
        }

        if (isUpright && Find(area, shadow, radius, place.ScaleX, draw) is { Image: not null } found)
        {
            Paint.ColorF = new(0, 0, 0, alpha);
            area.Canvas.SetMatrix(SKMatrix.CreateTranslation(
                place.TransX - found.Corner.X, place.TransY - found.Corner.Y));
            area.Canvas.DrawImage(found.Image, SKPoint.Empty, new SKSamplingOptions(SKFilterMode.Nearest), Paint);
        }
        else
        {
            var change = isUpright ? ToStep(place.ScaleX) : 1;
            area.Canvas.Scale(change);
            draw(area with { Width = area.Width / change, Height = area.Height / change, Alpha = alpha });
        }

        area.Canvas.RestoreToCount(saved);
    }

    public void Dispose()
    {
        foreach (var picture in _pictures.Values)
            picture.Image?.Dispose();
        _pictures.Clear();
        _pixels = 0;
    }

    /// What grows or shrinks would need another blur in each frame. A hundredth more or less can't be seen, and the
    /// blurs that were made once are found again.
    private static float ToStep(float scale) => MathF.Exp(MathF.Round(MathF.Log(scale) / Step) * Step) / scale;

    private Kept Find(in DrawArea area, Elevation shadow, Radii radius, float scale, Action<DrawArea> draw)
    {
        var reach = shadow.Reach;
        SKPointI corner = new((int)MathF.Ceiling(reach.Left * scale), (int)MathF.Ceiling(reach.Top * scale));
        SKSizeI size = new(
            corner.X + (int)MathF.Ceiling((area.Width + reach.Right) * scale),
            corner.Y + (int)MathF.Ceiling((area.Height + reach.Bottom) * scale));
        var pixels = (long)size.Width * size.Height;
        var most = (long)Stage.Running.Surface.Width * Stage.Running.Surface.Height;
        if (4 * pixels > most)
            return default;
        Key key = new(shadow, radius, area.Width, area.Height, scale);
        var frame = Stage.Running.Clock.Frame;
        var isKnown = _pictures.TryGetValue(key, out var picture);
        if (picture.Image is not null)
            return picture;
        if (!isKnown || picture.Frame < frame - Soon)
        {
            // Sizes that animate must not pile up.
            if (_pictures.Count >= MostKnown)
                Dispose();
            return _pictures[key] = new(frame);
        }

        if (_pixels > most)
            Dispose();
        _pixels += pixels;
        using var surface = OffScreen.Create(size.Width, size.Height);
        surface.Canvas.Translate(corner.X, corner.Y);
        surface.Canvas.Scale(scale);
        draw(new(surface.Canvas, area.Width, area.Height, 1));
        return _pictures[key] = new(frame, surface.Snapshot(), corner);
    }
}
