using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

/// <summary>Makes paints for the shapes of the first picture. One that is simply made anew comes with the system's
/// font, and the first of them waits until every font file is read.</summary>
internal static class Paints
{
    private static readonly SKFont EmptyFont = new(SKTypeface.Empty);

    public static SKPaint Smooth(SKPaintStyle style = SKPaintStyle.Fill)
    {
        var paint = Make(EmptyFont);
        paint.IsAntialias = true;
        paint.Style = style;
        return paint;
    }

    /// <summary>Marked as out of date, but there is no other way.</summary>
    [UnsafeAccessor(UnsafeAccessorKind.Constructor)]
    private static extern SKPaint Make(SKFont font);
}
