using System.Numerics;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>A picture of the strings above the sound hole, and the hand that strums them, as seen by a person
/// opposite.</summary>
internal sealed record StrumPicture(string Strings) : Picture
{
    /// <summary>The height of the pattern's sheet, the y of the highest string, and the x of the chord and the current
    /// stroke, which are shown at the side.</summary>
    private const float Sheet = 54, Highest = 142, Side = 441;

    /// <summary>The distance between two strings.</summary>
    public const float Gap = 39;

    private static readonly SKColor Still = new(0xFFFFF3E2);

    private static readonly float[] Thickness = [2.6f, 3.6f, 3.1f, 2.3f];

    private static readonly SKPath Whole = SKPath.ParseSvgPathData("M0 0H480V360H0Z");

    public required Vector4 Ringing { get; init; }

    public required string Chord { get; init; }

    public required (int, int, int, int) Frets { get; init; }

    /// <summary>The chord after the pattern; empty if there is none.</summary>
    public required string NextChord { get; init; }

    /// <summary>The distance of the hand from the middle of the strings.</summary>
    public required float HandAt { get; init; }

    /// <summary>Whether the hand passes the strings without touching them.</summary>
    public required bool IsInAir { get; init; }

    /// <summary>Whether the hand lies flat on the strings to silence them.</summary>
    public required bool IsFlat { get; init; }

    /// <summary>The index of the string that a single finger plucks, or −1.</summary>
    public required int Picked { get; init; }

    /// <summary>The letters of all strokes of the pattern. Those of loud strokes are capitals.</summary>
    public required string Strokes { get; init; }

    /// <summary>How the strokes are counted, with a letter for each; empty if they aren't.</summary>
    public required string Counts { get; init; }

    /// <summary>The index of the current stroke, or −1.</summary>
    public required int Current { get; init; }

    /// <summary>The name of a stroke past the strings.</summary>
    public required string Miss { get; init; }

    /// <summary>Whether to show the pattern above the strings.</summary>
    public required bool ShowsPattern { get; init; }

    private char Sign => Current >= 0 ? char.ToLowerInvariant(Strokes[Current]) : ' ';

    public override void Paint(Brush brush)
    {
        PaintTop(brush);
        for (var i = 0; i < Thickness.Length; i++)
            PaintString(brush, i);
        if (Picked >= 0)
            HandPicture.PaintPicking(brush, Picked);
        else
            HandPicture.PaintStrumming(brush, HandAt, IsInAir, IsFlat);
        if (Chord.Length > 0)
        {
            brush.Ball(Chord, Side, 80, 20);
            var (first, second, third, fourth) = Frets;
            brush.Diagram([first, second, third, fourth], brush.Colours.OfChord(Chord), Side, 105);
        }

        if (Current >= 0)
            PaintSign(brush);
        if (ShowsPattern && Strokes.Length > 1)
            PaintSheet(brush);
    }

    public static float StringAt(int @string) => Highest + Gap * @string;

    private static void PaintTop(Brush brush)
    {
        brush.Shade(Whole, brush.Colours["wood/400"], brush.Colours["wood/500"], isSlanted: true);
        for (var i = 0; i < 9; i++)
        {
            using SKPathBuilder grain = new();
            grain.MoveTo(-10, 14 + 42 * i);
            grain.CubicTo(120, 2 + 42 * i, 300, 34 + 42 * i, 490, 10 + 42 * i);
            using var way = grain.Detach();
            brush.Outline(way, new(0x38A85F30), i % 2 == 0 ? 3 : 2);
        }

        const float x = 178, y = Highest + 1.5f * Gap;
        brush.Circle(x, y, 130, brush.Colours["wood/600"]);
        brush.Ring(x, y, 125, Still, 3);
        brush.Ring(x, y, 102, Still, 3);
        brush.Circle(x, y, 96, brush.Colours["wood/900"]);
        for (var i = 0; i < 44; i++)
        {
            brush.Canvas.Save();
            brush.Canvas.RotateDegrees(i * 360f / 44, x, y);
            brush.Rect(x - 3, y - 121, 6, 15, i % 2 == 0 ? new(0xFFF8B79F) : new(0xFFF7C254), 3);
            brush.Canvas.Restore();
        }
    }

    private void PaintString(Brush brush, int i)
    {
        var y = StringAt(i);
        var isRinging = Ringing[i] > 0;
        brush.Rect(0, y + 5, Width, Thickness[i], SKColors.Black.WithAlpha(64));
        if (isRinging)
        {
            using SKPathBuilder swing = new();
            swing.MoveTo(0, y);
            swing.QuadTo(240, y - 18 * Ringing[i], 480, y);
            swing.QuadTo(240, y + 18 * Ringing[i], 0, y);
            using var shape = swing.Detach();
            brush.Fill(shape, brush.Colours["accent1"].WithAlpha(107));
        }

        brush.Rect(0, y - Thickness[i] / 2, Width, Thickness[i], isRinging ? brush.Colours["accent1"] : Still);
        brush.Text($"{Strings[i]}", 20, y - 9, 17, brush.Colours.Ink);
    }

    /// <summary>Draws the sign and the name of the current stroke.</summary>
    private void PaintSign(Brush brush)
    {
        const float y = 203;
        var isMiss = Sign == Stroke.Miss;
        brush.Circle(Side, y, 25, isMiss ? brush.Colours["text-secondary"] : brush.Colours["action-primary"]);
        PaintStroke(brush, Sign, Side, y, 1.5f, SKColors.White);
        var word = Sign switch { Stroke.Down => "Down", Stroke.Up => "Up", Stroke.Chuck => "Chuck", _ => Miss };
        foreach (var (i, part) in word.Split(' ').Index())
            brush.Text(part, Side, y + 44 + 20 * i, 19, brush.Colours.Ink);
    }

    /// <summary>Draws the pattern above the strings.</summary>
    private void PaintSheet(Brush brush)
    {
        const float cell = 46, stroke = 21, count = 47;
        brush.Rect(0, 0, Width, Sheet + 4, new(0x30402010));
        brush.Rect(0, 0, Width, Sheet, SKColors.White);
        for (var i = 0; i < Strokes.Length; i++)
        {
            var x = Width / 2f + cell * (i + 0.5f - Strokes.Length / 2f);
            if (i == Current)
                brush.Rect(x - cell / 2 + 2, 4, cell - 4, Sheet - 8, brush.Colours["coral/100"], 14);
            var colour = i == Current ? brush.Colours["action-primary"] : brush.Colours.Ink;
            var (sign, size) = (char.ToLowerInvariant(Strokes[i]), char.IsUpper(Strokes[i]) ? 1.5f : 1.1f);
            PaintStroke(brush, sign, x, Counts.Length > 0 ? stroke : Sheet / 2, size, colour);
            if (Counts.Length > 0)
                brush.Text($"{Counts[i]}", x, count, 14, colour);
        }

        if (NextChord.Length == 0)
            return;
        brush.Ball(NextChord, Width - 28, stroke - 2, 16);
        brush.Text("next", Width - 28, count, 13, brush.Colours["text-secondary"]);
    }

    private static void PaintStroke(Brush brush, char sign, float x, float y, float size, SKColor colour)
    {
        var (reach, width) = (7.5f * size, 2.6f * size);
        switch (sign)
        {
            case Stroke.Down or Stroke.Up:
                var way = sign == Stroke.Down ? 1 : -1;
                brush.Line(x, y - way * reach, x, y + way * reach, colour, width);
                brush.ArrowHead(x, y + way * reach, way * 90, 5.4f * size, colour, width);
                break;
            case Stroke.Chuck:
                brush.Line(x - 5.5f * size, y - 5.5f * size, x + 5.5f * size, y + 5.5f * size, colour, width);
                brush.Line(x - 5.5f * size, y + 5.5f * size, x + 5.5f * size, y - 5.5f * size, colour, width);
                break;
            default:
                brush.Circle(x, y, 2.6f * size, colour.WithAlpha(150));
                break;
        }
    }
}
