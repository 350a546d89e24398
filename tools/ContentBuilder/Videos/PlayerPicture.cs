/*
 * Draws a seated ukulele player from a fixed set of values, without any timing of its own. Player
 * builds one for a given second, and Paint lays it out from back to front: backdrop, lap,
 * instrument, strings, then arm or hand, and last the ring with its label. The string index is
 * shared by Strings, Ringing, Turned, Peg and the table of peg positions, so their orders must
 * agree. Place selects the limbs and the ring, but a turning peg takes precedence for the ring.
 */
using System.Numerics;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>A picture of a person with a ukulele in their lap.</summary>
internal sealed record PlayerPicture(string Place) : Picture
{
    /// <summary>
    /// Middle is the y of the neck's centre line, and Nut the x where the strings leave the neck
    /// for the pegs.
    /// </summary>
    private const float Middle = 186, Gap = 7, Nut = 396;

    /// <summary>
    /// Also colours the resting strings, the nut and the peg buttons, so a change here shows on the
    /// instrument too.
    /// </summary>
    private static readonly SKColor Skin = new(0xFFFFF3E2);

    private static readonly SKPath Whole = SKPath.ParseSvgPathData("M0 0H480V360H0Z");

    private static readonly SKPath Body = SKPath.ParseSvgPathData(
        "M24 186C24 118 66 92 112 92C150 92 164 112 188 112C208 112 218 104 238 104C274 104 292 140 292 186" +
        "C292 232 274 268 238 268C218 268 208 260 188 260C164 260 150 280 112 280C66 280 24 254 24 186Z");

    private static readonly SKPath Head = SKPath.ParseSvgPathData(
        "M394 168L404 156H462Q470 156 470 164V208Q470 216 462 216H404L394 204Z");

    /// <summary>
    /// Reaches past the left, right and bottom edges, so that only its upper outline is seen.
    /// </summary>
    private static readonly SKPath Lap = SKPath.ParseSvgPathData(
        "M-20 380V296C40 252 120 268 190 272C290 278 380 262 500 300V380Z");

    /// <summary>The positions of the pegs. The first one is that of the string nearest to the chin.</summary>
    private static readonly SKPoint[] Pegs = [new(416, 146), new(450, 146), new(450, 226), new(416, 226)];

    public required string Strings { get; init; }

    /// <summary>
    /// How strongly each string sounds; 0 is still. A Vector4 compares by value, which keeps equal
    /// pictures equal, as an array would not.
    /// </summary>
    public required Vector4 Ringing { get; init; }

    /// <summary>The index of the string whose peg turns, or −1.</summary>
    public required int Peg { get; init; }

    /// <summary>How far each peg is turned, in degrees.</summary>
    public required Vector4 Turned { get; init; }

    public override void Paint(Brush brush)
    {
        var colours = brush.Colours;
        brush.Shade(Whole, new(0xFFCFE1F5), new(0xFFEAF2FB));
        brush.Outline(Lap, colours.Ink, 6);
        brush.Fill(Lap, colours["blue/400"]);
        PaintWood(brush);
        for (var i = 0; i < Ukulele.Strings; i++)
            PaintString(brush, i);
        if (Place is "arm" or "neck" or "lap")
            PaintArm(brush);
        if (Place == "neck")
            PaintOtherHand(brush);
        // Must come first, because Player.Tune also sets the place to "pegs", which would ring the
        // whole head instead. The label goes outward: above for pegs 0 and 1, below for the
        // others.
        if (Peg >= 0)
            PaintRing(brush, Pegs[Peg].X, Pegs[Peg].Y, 26, $"{Strings[Peg]} string", 412, Peg < 2 ? 96 : 276);
        else if (Place == "lap")
            PaintRing(brush, 112, 272, 44, "Lap", 48, 222);
        else if (Place == "arm")
            PaintRing(brush, 74, 122, 50, "Strumming arm", 214, 66);
        else if (Place == "neck")
            PaintRing(brush, 342, Middle, 58, "Other hand", 342, 98);
        else if (Place == "pegs")
            PaintRing(brush, 428, Middle, 46, "Pegs", 428, 116);
    }

    private static void PaintRing(Brush brush, float x, float y, float radius, string name, float nameX, float nameY)
    {
        // The wider white ring goes first and remains visible as a rim around the coloured one.
        brush.Ring(x, y, radius, SKColors.White, 10);
        brush.Ring(x, y, radius, brush.Colours["action-primary"], 6);
        brush.Label(name, nameX, nameY, 20, brush.Colours.Ink, SKColors.White);
    }

    private static void PaintWood(Brush brush)
    {
        var colours = brush.Colours;
        brush.Outline(Body, colours.Ink, 8);
        brush.Shade(Body, colours["wood/400"], colours["wood/500"], isSlanted: true);
        brush.Circle(206, Middle, 38, colours["wood/600"]);
        brush.Ring(206, Middle, 35, Skin, 2);
        brush.Circle(206, Middle, 30, colours["wood/900"]);
        brush.Rect(76, Middle - 24, 12, 48, colours["wood/700"], 4);
        // The shafts run to the centre line, and the head, drawn afterwards, hides their inner
        // ends.
        for (var i = 0; i < Pegs.Length; i++)
            brush.Line(Pegs[i].X, Pegs[i].Y, Pegs[i].X, Middle, colours["wood/300"], 5);
        brush.Outline(Head, colours.Ink, 8);
        brush.Shade(Head, colours["wood/400"], colours["wood/500"]);
        brush.Rect(244, Middle - 22, Nut - 244, 44, colours.Ink, 3);
        brush.Rect(244, Middle - 18, Nut - 244, 36, colours["wood/700"], 1);
        // Eight frets run from x = 379 down to 260; a ninth would be at 243, just off the neck,
        // which begins at 244.
        for (var i = 1; i < 9; i++)
            brush.Rect(Nut - 17 * i, Middle - 18, 2, 36, colours["wood/300"]);
        brush.Rect(Nut - 4, Middle - 18, 5, 36, Skin, 1);
    }

    private void PaintString(Brush brush, int i)
    {
        // The strings are 9.1 apart and centred on the neck: y is 172.35 for string 0 and 199.65
        // for string 3.
        var y = Middle + (i - 1.5f) * Gap * 1.3f;
        var colour = Ringing[i] > 0 ? brush.Colours["accent1"] : Skin;
        // The glow grows with the ringing, to a height of 6 at 1, and lies beneath the string's
        // own line.
        if (Ringing[i] > 0)
            brush.Rect(84, y - 3 * Ringing[i], Nut - 84, 6 * Ringing[i], colour.WithAlpha(130), 3);
        brush.Rect(82, y - 1, Nut - 82, 2, colour);
        var peg = Pegs[i];
        var post = Middle + (i < 2 ? -14 : 14);
        brush.Line(Nut, y, peg.X, post, colour, 1.8f);
        brush.Circle(peg.X, post, 4.5f, brush.Colours["wood/900"]);
        // The rotation is about the peg's centre and must be undone, or everything drawn later
        // would be turned as well.
        brush.Canvas.Save();
        brush.Canvas.RotateDegrees(Turned[i], peg.X, peg.Y);
        brush.Rect(peg.X - 13, peg.Y - 8, 26, 16, brush.Colours.Ink, 7);
        brush.Rect(peg.X - 10, peg.Y - 5, 20, 10, Skin, 5);
        brush.Canvas.Restore();
    }

    private void PaintArm(Brush brush)
    {
        if (Place == "lap")
            return;
        var ink = brush.Colours.Ink;
        // All segments are drawn in ink before any in skin, so no ink line crosses the joints.
        Limb(brush, ink, 12);
        Limb(brush, Skin, 0);

        static void Limb(Brush brush, SKColor colour, float more)
        {
            brush.Line(-30, 70, 118, 128, colour, 46 + more);
            brush.Line(118, 128, 168, 146, colour, 40 + more);
            brush.Line(150, 142, 158, 164, colour, 36 + more);
            brush.Line(168, 150, 204, 192, colour, 17 + more);
        }
    }

    private static void PaintOtherHand(Brush brush)
    {
        foreach (var (colour, more) in new[] { (brush.Colours.Ink, 10f), (Skin, 0) })
        {
            brush.Line(352, 258, 372, 400, colour, 58 + more);
            brush.Line(330, Middle - 24, 330, Middle - 18, colour, 17 + more);
            // The fingers are 19 apart and 15 wide in skin, so 4 of the ink beneath separates
            // them.
            for (var i = 0; i < 4; i++)
                brush.Line(316 + 19 * i, 244, 316 + 19 * i, 200, colour, 15 + more);
        }
    }
}
