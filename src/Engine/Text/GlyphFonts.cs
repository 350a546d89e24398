using SkiaSharp;

namespace Engine;

/// <summary>The typeface in the sizes in use.</summary>
internal static class GlyphFonts
{
    /// <summary>How far a slanted letter leans to the right, in parts of its height.</summary>
    private const float Slant = 0.2f;

    private static readonly Dictionary<(FontFace, float, bool), SKFont> Fonts = [];

    public static SKFont Of(FontFace face, in CharStyle look)
    {
        if (Fonts.TryGetValue((face, look.Size, look.Italic), out var font))
            return font;
        // Sizes that animate must not pile up.
        if (Fonts.Count > 200)
            Fonts.Clear();
        return Fonts[(face, look.Size, look.Italic)] = new SKFont(face.Typeface, look.Size, 1, look.Italic ? -Slant : 0)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, LinearMetrics = true,
        };
    }

    /// <summary>Letters are slanted about their feet. Moved by this much they lean about their middle, and as far into
    /// the word before as into the next one.</summary>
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
