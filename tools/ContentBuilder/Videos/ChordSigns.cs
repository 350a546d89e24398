/*
 * Adds chord drawings to Brush, all placed by fixed measures around a given x. ChordSide composes
 * the current chord from Ball and Named, with the former chord and an arrow above it when there is
 * one. Both write the chord through Name, which sets a flat or sharp apart from its letter.
 * Diagram stands alone and works from fret numbers instead of a name.
 */
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>Draws the signs of a chord: its ball, its spoken name and its diagram.</summary>
internal static class ChordSigns
{
    /// <summary>
    /// Keyed by what is left of a chord after its root. Named throws for any other ending, so a new
    /// type of chord needs an entry here.
    /// </summary>
    private static readonly Dictionary<string, string> Types = new()
    {
        [""] = "major", ["m"] = "minor", ["7"] = "seventh",
    };

    public static void Ball(this Brush brush, string chord, float x, float y, float radius, bool isPast = false)
    {
        var alpha = (byte)(isPast ? 140 : 255);
        var ink = brush.Colours.Ink;
        brush.Circle(x, y, radius, brush.Colours.OfChord(chord).WithAlpha(alpha));
        // The stroke reaches from 0.9 to 1 of the radius, so the rim stays within the ball.
        brush.Ring(x, y, 0.95f * radius, ink.WithAlpha((byte)(isPast ? 20 : 36)), 0.1f * radius);
        // Longer names are set smaller to stay inside the ball: with radius 29, "A" gets 26.68 and
        // "Am" 23.2.
        var size = radius * (chord.Length switch { 1 => 0.92f, 2 => 0.8f, _ => 0.66f });
        brush.Name(chord, x, y + 0.36f * size, size, ink.WithAlpha(alpha));
    }

    public static void Named(this Brush brush, string chord, float x, float y)
    {
        // A flat or sharp belongs to the root: "Bbm" splits into "Bb" and "m", "Am" into "A" and
        // "m".
        var root = chord.Length > 1 && chord[1] is 'b' or '#' ? 2 : 1;
        brush.Name(chord[..root], x, y, 15, brush.Colours.Ink);
        brush.Text(Types[chord[root..]], x, y + 18, 15, brush.Colours["text-secondary"], Engine.FontWeight.SemiBold);
    }

    /// <summary>Draws the current chord, below the one that it follows if there is one.</summary>
    public static void ChordSide(this Brush brush, string chord, string former, float x)
    {
        if (chord.Length == 0)
            return;
        if (former.Length == 0)
        {
            brush.Ball(chord, x, 110, 29);
            brush.Named(chord, x, 160);
            return;
        }

        // From top to bottom without touching: the former ball ends at 127, the arrow runs from
        // 136 to 161, and the current ball begins at 177. The name stands 50 below the ball's
        // centre, as it does without a former chord.
        brush.Ball(former, x, 104, 23, isPast: true);
        brush.Line(x, 136, x, 160, brush.Colours.Ink, 5);
        brush.ArrowHead(x, 161, 90, 11, brush.Colours.Ink, 5);
        brush.Ball(chord, x, 206, 29);
        brush.Named(chord, x, 256);
    }

    /// <summary>Draws a small chord diagram.</summary>
    public static void Diagram(this Brush brush, IReadOnlyList<int> frets, SKColor colour, float x, float y)
    {
        const float gap = 14, fret = 15;
        const int rows = 4;
        brush.Rect(x - 2 * gap, y, 4 * gap, rows * fret + 4, brush.Colours["wood/700"], 4);
        brush.Rect(x - 2 * gap, y, 4 * gap, 4, brush.Colours["wood/50"], 1);
        for (var i = 1; i < rows; i++)
            brush.Rect(x - 2 * gap, y + 3 + i * fret, 4 * gap, 1.5f, brush.Colours["wood/300"]);
        for (var i = 0; i < frets.Count; i++)
        {
            // Centres four strings on x, at −21, −7, 7 and 21. An open string, 0, gets no dot;
            // fret 2 is marked 22.5 below the nut, in the middle of its space. The board has room
            // for frets up to 4.
            var at = x + (i - 1.5f) * gap;
            brush.Rect(at - 0.8f, y + 4, 1.6f, rows * fret, brush.Colours["wood/50"]);
            if (frets[i] > 0)
                brush.Circle(at, y + 4 + (frets[i] - 0.5f) * fret, 6.4f, colour);
        }
    }

    /// <summary>Draws the name of a chord. A flat is a small raised "b", since the typeface has no sign for
    /// it.</summary>
    private static void Name(this Brush brush, string chord, float x, float y, float size, SKColor colour)
    {
        // The length is tested first, as a single letter has no second character.
        var isPlain = chord.Length < 2 || chord[1] is not ('b' or '#');
        (string Text, float Size, float Rise)[] parts = isPlain
            ? [(chord, size, 0)]
            : [(chord[..1], size, 0), (chord[1..2], 0.72f * size, 0.3f * size), (chord[2..], size, 0)];
        // From the centre to the left edge of all parts together. Text centres what it draws, so
        // each part is placed by its own middle. For "Bb" the last part is empty and adds no
        // width.
        x -= parts.Sum(part => brush.WidthOf(part.Text, part.Size)) / 2;
        foreach (var part in parts)
        {
            var width = brush.WidthOf(part.Text, part.Size);
            brush.Text(part.Text, x + width / 2, y - part.Rise, part.Size, colour);
            x += width;
        }
    }
}
