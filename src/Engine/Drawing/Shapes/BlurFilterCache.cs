using SkiaSharp;

namespace Engine;

/// <summary>Caches blur filters by their strength.</summary>
internal static class BlurFilterCache
{
    private const int MaxFilters = 200;
    private static readonly Dictionary<float, SKMaskFilter> Filters = [];

    public static SKMaskFilter Get(float sigma)
    {
        if (Filters.TryGetValue(sigma, out var filter))
            return filter;
        // Animated strengths would fill the cache.
        if (Filters.Count > MaxFilters)
            Filters.Clear();
        filter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma);
        Filters[sigma] = filter;
        return filter;
    }
}
