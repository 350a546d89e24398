using SkiaSharp;

namespace Engine;

/// Pictures of shadows, for those that are drawn again and again: to blur one takes longer than all else about its
/// shape.
internal sealed class KeptShadows : IDisposable
{
    private const int MostKnown = 1000;
    private static readonly SKPaint Paint = new();

    /// None where a shadow was drawn only once, for what grows or shrinks has another one in each frame.
    private readonly Dictionary<Key, Kept?> _pictures = [];
    private long _pixels;

    /// The corner is that of the shape, in pixels of the image.
    private sealed record Kept(SKImage Image, SKPointI Corner);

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

        if (isUpright && Find(area, shadow, radius, place.ScaleX, draw) is { } found)
        {
            Paint.ColorF = new(0, 0, 0, alpha);
            area.Canvas.SetMatrix(SKMatrix.CreateTranslation(
                place.TransX - found.Corner.X, place.TransY - found.Corner.Y));
            area.Canvas.DrawImage(found.Image, SKPoint.Empty, new SKSamplingOptions(SKFilterMode.Nearest), Paint);
        }
        else
        {
            draw(area with { Alpha = alpha });
        }

        area.Canvas.RestoreToCount(saved);
    }

    public void Dispose()
    {
        foreach (var picture in _pictures.Values)
            picture?.Image.Dispose();
        _pictures.Clear();
        _pixels = 0;
    }

    private Kept? Find(in DrawArea area, Elevation shadow, Radii radius, float scale, Action<DrawArea> draw)
    {
        var reach = shadow.Reach;
        SKPointI corner = new((int)MathF.Ceiling(reach.Left * scale), (int)MathF.Ceiling(reach.Top * scale));
        SKSizeI size = new(
            corner.X + (int)MathF.Ceiling((area.Width + reach.Right) * scale),
            corner.Y + (int)MathF.Ceiling((area.Height + reach.Bottom) * scale));
        var pixels = (long)size.Width * size.Height;
        var most = (long)Stage.Running.Surface.Width * Stage.Running.Surface.Height;
        if (4 * pixels > most)
            return null;
        Key key = new(shadow, radius, area.Width, area.Height, scale);
        if (!_pictures.TryGetValue(key, out var picture))
        {
            // Sizes that animate must not pile up.
            if (_pictures.Count >= MostKnown)
                Dispose();
            return _pictures[key] = null;
        }

        if (picture is not null)
            return picture;
        if (_pixels > most)
            Dispose();
        _pixels += pixels;
        using var surface = OffScreen.Create(size.Width, size.Height);
        surface.Canvas.Translate(corner.X, corner.Y);
        surface.Canvas.Scale(scale);
        draw(new(surface.Canvas, area.Width, area.Height, 1));
        return _pictures[key] = new(surface.Snapshot(), corner);
    }
}
