using SkiaSharp;

namespace Engine;

/// <summary>Blurred mask filters, one for each strength in use.</summary>
internal static class Blurs
{
    private static readonly Dictionary<float, SKMaskFilter> Made = [];

    public static SKMaskFilter Of(float sigma)
    {
        if (Made.TryGetValue(sigma, out var filter))
            return filter;
        // Strengths that animate must not pile up.
        if (Made.Count > 200)
            Made.Clear();
        return Made[sigma] = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma);
    }
}
