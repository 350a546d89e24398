/*
 * Draws the neck and its strings, and holds the geometry that the fingers share: Finger places its
 * tips with StringAt and FretAt, so changes there move both. Paint covers the whole background and
 * must come first, then PaintStrings draws over it. The fret height is passed in, and must be the
 * same for both calls and for the fingers.
 */
using System.Numerics;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>Draws the neck as in a chord diagram: with the nut at the top, and the string nearest to the chin at the
/// left.</summary>
internal static class Neck
{
    private const float Left = 92, Width = 240, Nut = 52;

    /// <summary>
    /// Its length also sets how many strings are drawn, so PaintStrings needs as many entries in
    /// ringing and frets.
    /// </summary>
    private static readonly float[] Thickness = [2.6f, 3.6f, 3.1f, 2.3f];

    private static readonly SKPath Wood =
        SKPath.ParseSvgPathData("M84 42C78 24 66 12 62 -10H362C358 12 346 24 340 42V370H84Z");

    private static readonly SKPath Sky = SKPath.ParseSvgPathData("M0 0H480V360H0Z");

    private static readonly SKPath Board = SKPath.ParseSvgPathData("M92 42H332V372H92Z");

    /// <summary>
    /// Strings 0 to 3 are at 122, 182, 242 and 302, which leaves 30 to both edges of the board.
    /// </summary>
    public static float StringAt(int @string) => 122 + 60 * @string;

    /// <summary>
    /// The middle between two fret bars, where a finger presses: with a height of 74, fret 1 is at
    /// 52 + 37 = 89 and fret 2 at 163.
    /// </summary>
    public static float FretAt(int fret, float height) => Nut + (fret - 0.5f) * height;

    public static void Paint(Brush brush, string names, float fretHeight)
    {
        var colours = brush.Colours;
        brush.Shade(Sky, new(0xFFCFE1F5), new(0xFFEAF2FB));
        foreach (var (radius, width) in new[] { (270f, 8.5f), (211, 21.6f), (155, 8.5f), (96, 21.6f) })
            brush.Ring(Picture.Width, Picture.Height, radius, SKColors.White.WithAlpha(128), width);
        brush.Canvas.Save();
        brush.Canvas.Translate(0, 7);
        brush.Fill(Wood, new(0x387A4A2A));
        brush.Canvas.Restore();
        brush.Shade(Wood, colours["wood/400"], colours["wood/500"]);
        brush.Shade(Board, colours["wood/600"], new(0xFF3F2720));
        // Bars lie at the lower end of a fret: 126, 200 and so on for a height of 74. The height
        // must be above 0, or the loop wouldn't end.
        for (var y = Nut + fretHeight; y < Picture.Height; y += fretHeight)
        {
            brush.Rect(Left, y - 2.5f, Width, 5, colours["wood/300"]);
            brush.Rect(Left, y - 2.5f, Width, 1.4f, SKColors.White.WithAlpha(90));
        }

        for (var i = 0; i < names.Length; i++)
            brush.Text($"{names[i]}", StringAt(i) + 8 + 3 * i, 32, 17, colours.Ink);
    }

    /// <summary>Draws the strings. One that rings swings below the fret at which it is pressed down.</summary>
    public static void PaintStrings(Brush brush, Vector4 ringing, IReadOnlyList<int> frets, float fretHeight)
    {
        var (still, sounding) = (new SKColor(0xFFFFF3E2), brush.Colours["accent1"]);
        for (var i = 0; i < Thickness.Length; i++)
        {
            // The strings spread towards the head, by -7.5, -2.5, 2.5 and 7.5.
            var (x, head) = (StringAt(i), StringAt(i) + 2.5f * (2 * i - 3));
            var colour = ringing[i] > 0 ? sounding : still;
            using SKPathBuilder way = new();
            way.MoveTo(head, -4);
            way.LineTo(x, 46);
            way.LineTo(x, 364);
            using var whole = way.Detach();
            brush.Canvas.Save();
            brush.Canvas.Translate(3.5f, 2);
            brush.Outline(whole, SKColors.Black.WithAlpha(64), Thickness[i]);
            brush.Canvas.Restore();
            if (ringing[i] > 0)
            {
                // An open string swings from the nut, since FretAt(0) would lie above it. The
                // swing is filled before the string is drawn, so the string stays visible on top.
                using var swing = Swing(x, frets[i] == 0 ? Nut : FretAt(frets[i], fretHeight), 16 * ringing[i]);
                brush.Fill(swing, sounding.WithAlpha(107));
            }

            brush.Outline(whole, colour, Thickness[i]);
        }

        // The nut comes last, because the strings would otherwise run across it.
        brush.Rect(88, 40, 248, 12, still, 2.5f);
        brush.Rect(88, 50, 248, 2, new(0xFFC9B79C));
    }

    private static SKPath Swing(float x, float from, float width)
    {
        const float to = 400;
        using SKPathBuilder swing = new();
        swing.MoveTo(x, from);
        // A quadratic curve reaches half way to its control point, so a width of 16 swings 8 to
        // either side.
        swing.QuadTo(x - width, (from + to) / 2, x, to);
        swing.QuadTo(x + width, (from + to) / 2, x, from);
        return swing.Detach();
    }
}
