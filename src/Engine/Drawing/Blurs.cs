using SkiaSharp;

namespace Engine;

/// Blurred mask filters, one for each strength in use.
internal static class Blurs
{
    private static readonly Dictionary<float, SKMaskFilter> Made = [];

    public static SKMaskFilter Of(float sigma)
    {
        if (!Made.TryGetValue(sigma, out var filter))
            Made[sigma] = filter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma);
        return filter;
    }
}
