using SkiaSharp;

namespace Engine;

/// <summary>Shows a blurred and tinted picture of what lies behind it, with the values of its material. It reads the
/// surface, so it can't be part of a cached layer.</summary>
public sealed class BackdropBlur : Graphic
{
    public const string RadiusName = "_Size";
    public const string TintName = "_MultiplyColor";

    private static readonly SKPaint Paint = new();

    private SKImage? _blurred;
    private SKRectI _bounds;
    private int _sourceVersion;

    public BackdropBlur() => Material = new Material();

    /// <summary>The radius in units of the rectangle.</summary>
    [Derived]
    public float Radius { get => Material?.GetNumber(RadiusName) ?? 0; set => Material?.SetNumber(RadiusName, value); }

    [Derived]
    public Colour Tint
    {
        get => Material is { } material && material.Has(TintName) ? material.GetColour(TintName) : Colour.White;
        set => Material?.SetColour(TintName, value);
    }

    /// <summary>Also changes with the drawing order, since other objects may then lie behind it.</summary>
    protected internal override int StyleVersion => base.StyleVersion + Stage.Running.Renderer.OrderVersion;

    /// <summary>Called when something behind it has changed.</summary>
    internal void ClearCache()
    {
        _blurred?.Dispose();
        _blurred = null;
        IsDirty = true;
    }

    protected internal override void DestroyStep() => ClearCache();

    protected internal override void Draw(in DrawArea area)
    {
        var canvas = area.Canvas;
        var radius = Radius;
        var tint = Tint;
        if (canvas.Surface is not { } surface || (radius <= 0 && tint == Colour.White))
            return;
        var matrix = canvas.TotalMatrix;
        var bounds = SKRectI.Ceiling(matrix.MapRect(area.Rect), true);
        using var pixels = surface.PeekPixels();
        bounds = SKRectI.Intersect(bounds, pixels.Rect);
        if (bounds.IsEmpty)
            return;
        if (_blurred is null || _bounds != bounds || _sourceVersion != StyleVersion)
        {
            _blurred?.Dispose();
            var scale = MathF.Sqrt(Math.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
            // The strength of a blur is its standard deviation, half the radius.
            _blurred = CreateBlurred(pixels, bounds, radius * scale / 2);
            _bounds = bounds;
            _sourceVersion = StyleVersion;
        }

        canvas.ClipRect(area.Rect, antialias: true);
        canvas.ResetMatrix();
        Paint.ColorF = new SKColorF(0, 0, 0, area.Alpha);
        Paint.ColorFilter = TextureDrawing.GetTintFilter(tint);
        canvas.DrawImage(_blurred, bounds.Left, bounds.Top, new SKSamplingOptions(SKFilterMode.Nearest), Paint);
    }

    private static SKImage CreateBlurred(SKPixmap source, SKRectI bounds, float sigma)
    {
        var info = OffScreenSurface.CreateInfo(bounds.Width, bounds.Height);
        using PixelBlur blur = new(info.Width, info.Height);
        for (var y = 0; y < info.Height; y++)
        {
            var row = source.GetPixelSpan<byte>(bounds.Left, bounds.Top + y)[..info.RowBytes];
            row.CopyTo(blur.Pixels[(y * info.RowBytes)..]);
        }

        blur.Blur(sigma);
        return SKImage.FromPixelCopy(info, blur.Pixels, info.RowBytes);
    }
}
