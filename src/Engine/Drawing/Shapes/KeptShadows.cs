using SkiaSharp;

namespace Engine;

/// Pictures of shadows, for those that are drawn again and again: to blur one takes longer than all else about its shape.
internal sealed class KeptShadows : IDisposable
{
    private const int MostKnown = 1000;
    private static readonly SKPaint Paint = new();

    /// None where a shadow was drawn only once, for what grows or shrinks has another one in each frame.
    private readonly Dictionary<Key, SKImage?> _pictures = [];
    private long _pixels;

    private readonly record struct Key(Elevation Shadow, Radii Radius, float Width, float Height, float Scale);

    /// False if there is none, and whoever asks has to draw it.
    /// <param name="draw">Draws the shadow in full strength.</param>
    public bool Draw(in DrawArea area, Elevation shadow, Radii radius, float alpha, Action<DrawArea> draw)
    {
        var place = area.Canvas.TotalMatrix;
        var scale = place.ScaleX;
        if (place.SkewX != 0 || place.SkewY != 0 || scale <= 0 || place.ScaleY != scale)
            return false;
        var reach = shadow.Reach;
        SKPointI corner = new((int)MathF.Ceiling(reach.Left * scale), (int)MathF.Ceiling(reach.Top * scale));
        var size = new SKSizeI(
            corner.X + (int)MathF.Ceiling((area.Width + reach.Right) * scale),
            corner.Y + (int)MathF.Ceiling((area.Height + reach.Bottom) * scale));
        var most = (long)Stage.Running.Surface.Width * Stage.Running.Surface.Height;
        if (4L * size.Width * size.Height > most)
            return false;

        Key key = new(shadow, radius, area.Width, area.Height, scale);
        if (!_pictures.TryGetValue(key, out var picture))
        {
            _pictures[key] = null;
            return false;
        }

        if (picture is null)
        {
            if (_pixels > most || _pictures.Count > MostKnown)
                Dispose();
            _pixels += (long)size.Width * size.Height;
            _pictures[key] = picture = Make(area, size, corner, scale, draw);
        }

        Paint.ColorF = new(0, 0, 0, alpha);
        var saved = area.Canvas.Save();
        area.Canvas.SetMatrix(SKMatrix.CreateTranslation(
            MathF.Round(place.TransX) - corner.X, MathF.Round(place.TransY) - corner.Y));
        area.Canvas.DrawImage(picture, SKPoint.Empty, new SKSamplingOptions(SKFilterMode.Nearest), Paint);
        area.Canvas.RestoreToCount(saved);
        return true;
    }

    public void Dispose()
    {
        foreach (var picture in _pictures.Values)
            picture?.Dispose();
        _pictures.Clear();
        _pixels = 0;
    }

    private static SKImage Make(
        in DrawArea area, SKSizeI size, SKPointI corner, float scale, Action<DrawArea> draw)
    {
        using var surface = OffScreen.Create(size.Width, size.Height);
        surface.Canvas.Translate(corner.X, corner.Y);
        surface.Canvas.Scale(scale);
        draw(new(surface.Canvas, area.Width, area.Height, 1));
        return surface.Snapshot();
    }
}
