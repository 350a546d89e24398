using System.Numerics;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// The strings above the sound hole and the hand that plays them, as somebody sees it who sits opposite.
internal sealed record StrumPicture(string Strings) : Picture
{
    private const float Highest = 124, Gap = 46, Side = 440;

    private static readonly SKColor Still = new(0xFFFFF3E2);

    private static readonly float[] Thickness = [2.6f, 3.6f, 3.1f, 2.3f];

    private static readonly SKPath Whole = SKPath.ParseSvgPathData("M0 0H480V360H0Z");

    public required Vector4 Ringing { get; init; }

    public required string Chord { get; init; }

    public required (int, int, int, int) Frets { get; init; }

    /// Of the hand, from the middle of the strings.
    public required float HandAt { get; init; }

    /// The string that a finger of its own plucks, or −1.
    public required int Picked { get; init; }

    /// The letters of all strokes, how they are counted, and the present one.
    public required string Strokes { get; init; }

    public required string Counts { get; init; }

    public required int Current { get; init; }

    private char Sign => Current >= 0 ? Strokes[Current] : ' ';

    public override void Paint(Brush brush)
    {
        PaintTop(brush);
        for (var i = 0; i < Thickness.Length; i++)
            PaintString(brush, i);
        if (Picked >= 0)
            HandPicture.PaintPicking(brush, Picked);
        else
            HandPicture.PaintStrumming(brush, HandAt, isInAir: Sign == Stroke.Miss);
        if (Chord.Length > 0)
        {
            brush.Ball(Chord, Side, 40, 26);
            brush.Diagram([Frets.Item1, Frets.Item2, Frets.Item3, Frets.Item4], brush.Colours.OfChord(Chord), Side, 76);
        }

        if (Current >= 0)
            PaintSign(brush);
        if (Strokes.Length > 1)
            PaintStrokes(brush);
    }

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

        const float x = 178, y = 196;
        brush.Circle(x, y, 146, brush.Colours["wood/600"]);
        brush.Ring(x, y, 141, Still, 3);
        brush.Ring(x, y, 117, Still, 3);
        brush.Circle(x, y, 110, brush.Colours["wood/900"]);
        for (var i = 0; i < 44; i++)
        {
            brush.Canvas.Save();
            brush.Canvas.RotateDegrees(i * 360f / 44, x, y);
            brush.Rect(x - 3.2f, 59, 6.4f, 16, i % 2 == 0 ? new(0xFFF8B79F) : new(0xFFF7C254), 3.2f);
            brush.Canvas.Restore();
        }
    }

    private void PaintString(Brush brush, int i)
    {
        var y = Highest + Gap * i;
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

    private void PaintSign(Brush brush)
    {
        const float y = 196;
        var isMiss = Sign == Stroke.Miss;
        brush.Circle(Side, y, 29, isMiss ? brush.Colours["text-secondary"] : brush.Colours["action-primary"]);
        PaintStroke(brush, Sign, Side, y, 1.7f, SKColors.White);
        var word = Sign switch { Stroke.Down => "Down", Stroke.Up => "Up", Stroke.Chuck => "Chuck", _ => "Miss" };
        brush.Text(word, Side, y + 50, 19, brush.Colours.Ink);
    }

    private void PaintStrokes(Brush brush)
    {
        const float cell = 35.6f;
        var height = Counts.Length > 0 ? 58 : 44;
        brush.Rect(12, 10, 12 + cell * Strokes.Length, height, SKColors.White, 22);
        for (var i = 0; i < Strokes.Length; i++)
        {
            var x = 18 + cell * (i + 0.5f);
            if (i == Current)
                brush.Circle(x, 32, 17, brush.Colours["coral/100"]);
            var colour = i == Current ? brush.Colours["action-primary"] : brush.Colours.Ink;
            PaintStroke(brush, Strokes[i], x, 32, 1, colour);
            if (Counts.Length > 0)
                brush.Text($"{Counts[i]}", x, 62, 13, colour);
        }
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
