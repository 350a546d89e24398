using SkiaSharp;

namespace Engine;

/// <summary>Caches fonts by typeface, size and style.</summary>
internal static class GlyphFonts
{
    /// <summary>The slant of italic letters: how far they lean to the right, relative to their height.</summary>
    private const float Slant = 0.2f;

    private static readonly Dictionary<(FontFace, float, bool), SKFont> Fonts = [];

    public static SKFont Of(FontFace face, in CharStyle look)
    {
        if (Fonts.TryGetValue((face, look.Size, look.Italic), out var font))
            return font;
        // Animated sizes would fill the cache.
        if (Fonts.Count > 200)
            Fonts.Clear();
        return Fonts[(face, look.Size, look.Italic)] = new SKFont(face.Typeface, look.Size, 1, look.Italic ? -Slant : 0)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, LinearMetrics = true,
        };
    }

    /// <summary>Letters lean about the baseline. Moved by this much they lean about their middle, so that the gaps to
    /// the words before and after are equal.</summary>
    public static float SlantShift(FontFace face, in CharStyle look) =>
        look.Italic ? -Slant * face.CapHeight * look.Size / 2 : 0;

    public static SKRect BoundsOf(ushort glyph, FontFace face, in CharStyle look)
    {
        Span<float> widths = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        Of(face, look).GetGlyphWidths([glyph], widths, bounds);
        return bounds[0];
    }
}
