using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

/// <summary>Creates paints without loading the system's fonts. The usual constructor creates a default font, for which
/// the first call waits until all font files are read.</summary>
internal static class Paints
{
    private static readonly SKFont EmptyFont = new(SKTypeface.Empty);

    public static SKPaint Antialiased(SKPaintStyle style = SKPaintStyle.Fill)
    {
        var paint = Make(EmptyFont);
        paint.IsAntialias = true;
        paint.Style = style;
        return paint;
    }

    /// <summary>Creates a paint from a font. The constructor is obsolete and hidden, but there is no other
    /// way.</summary>
    [UnsafeAccessor(UnsafeAccessorKind.Constructor)]
    private static extern SKPaint Make(SKFont font);
}
