using SkiaSharp;

namespace Engine;

/// <summary>Caches blur filters by their strength.</summary>
internal static class Blurs
{
    private static readonly Dictionary<float, SKMaskFilter> Made = [];

    public static SKMaskFilter Of(float sigma)
    {
        if (Made.TryGetValue(sigma, out var filter))
            return filter;
        // Animated strengths would fill the cache.
        if (Made.Count > 200)
            Made.Clear();
        filter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma);
        Made[sigma] = filter;
        return filter;
    }
}
