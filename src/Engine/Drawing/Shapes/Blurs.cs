using SkiaSharp;

namespace Engine;

internal static class Blurs
{
    private static readonly Dictionary<float, SKMaskFilter> Made = [];

    /// Blurred mask filters, one for each strength in use.
    public static SKMaskFilter Of(float sigma)
    {
        if (Made.TryGetValue(sigma, out var filter))
            return filter;
        // Strengths that animate must not pile up.
        if (Made.Count > 200)
            Made.Clear();
        return Made[sigma] = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma);
    }

    /// A part of a surface, blurred. A strong blur works on a smaller picture, which takes a fraction of the time.
    public static SKImage Blur(SKSurface surface, SKRectI part, float sigma)
    {
        var shrink = Math.Clamp((int)sigma, 1, 8);
        var (width, height) = ((part.Width + shrink - 1) / shrink, (part.Height + shrink - 1) / shrink);
        using var sharp = surface.Snapshot(part);
        using var small = OffScreen.Create(width, height);
        small.Canvas.DrawImage(
            sharp, new SKRect(0, 0, (float)part.Width / shrink, (float)part.Height / shrink),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var shrunk = small.Snapshot();
        using var filter = SKImageFilter.CreateBlur(sigma / shrink, sigma / shrink, SKShaderTileMode.Clamp);
        using SKPaint blur = new() { ImageFilter = filter };
        using var blurred = OffScreen.Create(width, height);
        blurred.Canvas.DrawImage(shrunk, 0, 0, new SKSamplingOptions(SKFilterMode.Nearest), blur);
        if (shrink == 1)
            return blurred.Snapshot();
        using var image = blurred.Snapshot();
        using var full = OffScreen.Create(part.Width, part.Height);
        full.Canvas.DrawImage(
            image, new SKRect(0, 0, width * shrink, height * shrink), new SKSamplingOptions(SKFilterMode.Linear));
        return full.Snapshot();
    }
}
