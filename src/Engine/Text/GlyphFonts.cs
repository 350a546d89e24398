using SkiaSharp;

namespace Engine;

/// <summary>Caches fonts by typeface, size and style.</summary>
internal static class GlyphFonts
{
    /// <summary>The slant of italic letters: how far they lean to the right, relative to their height.</summary>
    private const float Slant = 0.2f;

    private const int MaxFonts = 200;
    private static readonly Dictionary<(FontFace, float, bool), SKFont> Fonts = [];

    public static SKFont GetFont(FontFace face, in CharStyle style)
    {
        if (Fonts.TryGetValue((face, style.Size, style.Italic), out var font))
            return font;
        // Animated sizes would fill the cache.
        if (Fonts.Count > MaxFonts)
            Fonts.Clear();
        return Fonts[(face, style.Size, style.Italic)] = new SKFont(
            face.Typeface, style.Size, 1, style.Italic ? -Slant : 0)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, LinearMetrics = true,
        };
    }

    /// <summary>Returns how far italic letters have to be moved to the side. Their tops lean towards the next word; the
    /// shift makes the gaps to the words before and after equal again.</summary>
    public static float GetSlantShift(FontFace face, in CharStyle style) =>
        style.Italic ? -Slant * face.CapHeight * style.Size / 2 : 0;

    public static SKRect MeasureBounds(ushort glyph, FontFace face, in CharStyle style)
    {
        Span<float> widths = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        GetFont(face, style).GetGlyphWidths([glyph], widths, bounds);
        return bounds[0];
    }
}
