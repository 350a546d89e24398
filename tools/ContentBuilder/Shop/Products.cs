/*
 * Paints musical goods as vector pictures from paths that are parsed once and kept in static
 * fields. All pairs a name with a Product, whose Paint takes a Brush and a function that turns
 * colour names into colours. The painters work from back to front, so the order of their calls
 * decides what covers what. Shape and Box give filled parts an ink edge, while bent parts are
 * stroked twice, wide in ink and then narrower in colour. Turn and the sizes are only stored here;
 * no painter applies them.
 */
using ContentBuilder.Videos;
using SkiaSharp;

namespace ContentBuilder.Shop;

/// <summary>Draws the products. Each is centred at (0, 0), and about 100 units large.</summary>
internal static class Products
{
    /// <summary>The width of all outlines.</summary>
    private const float Edge = 2.4f;

    private static readonly SKPath Body = SKPath.ParseSvgPathData(
        "M0 -6C12 -6 21 0 21 10C21 17 17 19 17 24C17 30 28 32 28 45C28 57 14 62 0 62C-14 62 -28 57 -28 45" +
        "C-28 32 -17 30 -17 24C-17 19 -21 17 -21 10C-21 0 -12 -6 0 -6Z");

    private static readonly SKPath Head = SKPath.ParseSvgPathData("M-4.5 -44L-8 -64Q0 -67 8 -64L4.5 -44Z");

    /// <summary>
    /// It starts at -45, one unit inside the head, so no gap shows, and ends at 12, just above the
    /// sound hole, whose rim begins at 22 - 9 = 13.
    /// </summary>
    private static readonly SKPath Board = SKPath.ParseSvgPathData("M-4.5 -45H4.5V12H-4.5Z");

    private static readonly SKPath Pick = SKPath.ParseSvgPathData(
        "M0 24C-6 17 -19 -1 -19 -10C-19 -19 -9 -21 0 -21C9 -21 19 -19 19 -10C19 -1 6 17 0 24Z");

    /// <summary>
    /// An open line with no inside to fill, so it is only stroked, and its breadth comes from the
    /// stroke.
    /// </summary>
    private static readonly SKPath Strap = SKPath.ParseSvgPathData("M-54 42C-56 -18 -26 -44 -4 -12C14 18 48 22 52 -42");

    private static readonly SKPath LooseEnd = SKPath.ParseSvgPathData("M28 20C36 30 42 38 60 34");

    private static readonly SKPath Bag = SKPath.ParseSvgPathData(
        "M0 -66C10 -66 12 -60 12 -52L14 -16C26 -10 27 2 25 16C34 24 36 36 34 46C32 60 16 66 0 66" +
        "C-16 66 -32 60 -34 46C-36 36 -34 24 -25 16C-27 2 -26 -10 -14 -16L-12 -52C-12 -60 -10 -66 0 -66Z");

    private static readonly SKPath Pocket =
        SKPath.ParseSvgPathData("M-22 26H22V44C22 52 12 54 0 54C-12 54 -22 52 -22 44Z");

    private static readonly SKPath Fork = SKPath.ParseSvgPathData("M-24 36V14C-24 -2 -14 -8 0 -8C14 -8 24 -2 24 14V36");

    private static readonly SKPath Jaw = SKPath.ParseSvgPathData("M-50 -10H34C50 -10 52 8 44 20L26 44");

    private static readonly SKPath Handle = SKPath.ParseSvgPathData("M-50 14H14C26 14 30 24 24 34L14 50");

    /// <param name="OnCard">How much larger the product is on its card. Long ones may extend beyond the edge.</param>
    /// <param name="OnBanner">How much larger the product is on a banner, and by how many more degrees it is
    /// turned.</param>
    public sealed record Product(
        float Turn, Action<Brush, Func<string, SKColor>> Paint, float OnCard = 1,
        (float Size, float Turn)? OnBanner = null);

    /// <summary>
    /// The list is built anew at each access. A banner's turn adds to the product's own: the
    /// soprano stands there at 57 - 24 = 33 degrees, the concert at -57 + 12 = -45. Where OnBanner
    /// is left out it is null.
    /// </summary>
    public static IEnumerable<(string Name, Product Product)> All =>
    [
        ("soprano", new(57, static (brush, colour) => Ukulele(brush, colour("wood/400"), colour("wood/500")), 1.6f,
            (1.35f, -24))),
        ("strings", new(0, Strings)), ("picks", new(0, Picks)), ("strap", new(0, WovenStrap, 1.2f)),
        ("tuner", new(0, Tuner)),
        ("concert", new(-57, static (brush, colour) => Ukulele(brush, colour("wood/600"), colour("wood/700")), 1.6f,
            (1.35f, 12))),
        ("capo", new(-10, Capo)), ("bag", new(38, PaddedBag)), ("hanger", new(0, Hanger)),
    ];

    private static void Ukulele(Brush brush, SKColor light, SKColor dark)
    {
        // Pegs come first: each stem starts at the middle, x = 0, and the head painted next hides
        // its inner part.
        foreach (var (x, y) in new[] { (-11f, -60f), (-10f, -52f), (11f, -60f), (10f, -52f) })
        {
            brush.Line(0, y, x, y, brush.Colours.Ink, 2.4f);
            brush.Circle(x, y, 2.6f, brush.Colours.Ink);
        }

        Shape(brush, Head, dark);
        brush.Shade(Body, light, dark, isSlanted: true);
        brush.Outline(Body, brush.Colours.Ink, Edge);
        brush.Circle(0, 22, 9, brush.Colours["wood/50"]);
        brush.Circle(0, 22, 7.6f, brush.Colours["wood/900"]);
        Shape(brush, Board, brush.Colours["wood/900"]);
        // Nine frets, 5.4 apart, from -38 to -38 + 8 * 5.4 = 5.2, so the last stays on the board,
        // which ends at 12.
        for (var fret = 0; fret < 9; fret++)
            brush.Line(-3.4f, -38 + fret * 5.4f, 3.4f, -38 + fret * 5.4f, brush.Colours["wood/300"], 0.6f);
        brush.Rect(-10, 43, 20, 4.4f, brush.Colours["wood/900"], 2);
        // The strings spread from 1.8 apart at the top to 2.6 at the bridge, and come last so that
        // they lie over the frets and the bridge.
        for (var @string = 0; @string < 4; @string++)
            brush.Line(-2.7f + 1.8f * @string, -45, -3.9f + 2.6f * @string, 45, brush.Colours["wood/50"], 0.7f);
    }

    private static void Strings(Brush brush, Func<string, SKColor> colour)
    {
        foreach (var radius in new[] { 40f, 34, 28, 22 })
            brush.Ring(0, 4, radius, brush.Colours.Ink, 2.6f);
        brush.Outline(LooseEnd, brush.Colours.Ink, 2.6f);
        Box(brush, -13, -46, 26, 20, colour("yellow/500"), 6);
    }

    private static void Picks(Brush brush, Func<string, SKColor> colour)
    {
        foreach (var (x, turn, name) in new[] { (-31f, 24f, "g-chord"), (31f, -24f, "a-chord"), (0f, 0f, "accent1") })
        {
            // Save and Restore keep one pick's transform from adding to the next. A point is
            // scaled, then turned, then moved; the outer picks sit 31 / 4 = 7.75 lower, and the
            // ink edge grows as well, to 2.4 * 1.3 = 3.12.
            brush.Canvas.Save();
            brush.Canvas.Translate(x, Math.Abs(x) / 4);
            brush.Canvas.RotateDegrees(turn);
            brush.Canvas.Scale(1.3f);
            Shape(brush, Pick, colour(name));
            brush.Canvas.Restore();
        }
    }

    private static void WovenStrap(Brush brush, Func<string, SKColor> colour)
    {
        brush.Outline(Strap, brush.Colours.Ink, 23);
        brush.Outline(Strap, colour("coral/200"), 18);
        brush.Outline(Strap, colour("blue/700"), 5, 0.1f, 11);
    }

    private static void Tuner(Brush brush, Func<string, SKColor> colour)
    {
        // The stem begins at 14 and the casing reaches down to 18, so the casing, painted later,
        // hides the joint.
        Box(brush, -9, 14, 18, 40, colour("grey/600"), 6);
        Box(brush, -24, 40, 48, 12, colour("grey/700"), 6);
        Box(brush, -44, -46, 88, 64, colour("blue/800"), 14);
        brush.Rect(-35, -37, 70, 46, colour("blue/50"), 8);
        for (var mark = -3; mark <= 3; mark++)
        {
            var (end, tone) = mark == 0 ? (-20, "green/forest") : (-25, "blue/400");
            brush.Line(mark * 9, -30, mark * 9, end, colour(tone), 2.6f);
        }

        brush.Text("A", 0, 4, 22, colour("green/forest"));
    }

    private static void Capo(Brush brush, Func<string, SKColor> colour)
    {
        foreach (var (part, name) in new[] { (Handle, "coral/400"), (Jaw, "coral/500") })
        {
            brush.Outline(part, brush.Colours.Ink, 16);
            brush.Outline(part, colour(name), 11);
        }

        brush.Line(-46, 0, 4, 0, colour("wood/900"), 6);
        brush.Circle(32, 12, 6, brush.Colours.Ink);
        brush.Circle(32, 12, 3, colour("grey/200"));
    }

    private static void PaddedBag(Brush brush, Func<string, SKColor> colour)
    {
        Shape(brush, Bag, colour("blue/600"));
        brush.Line(0, -58, 0, 18, colour("blue/200"), 1.8f);
        Shape(brush, Pocket, colour("blue/700"));
        brush.Line(-16, 32, 16, 32, colour("accent1"), 2.2f);
        Box(brush, -8, -12, 16, 9, colour("coral/400"), 4);
    }

    private static void Hanger(Brush brush, Func<string, SKColor> colour)
    {
        Box(brush, -22, -50, 44, 56, brush.Colours["wood/300"], 12);
        foreach (var y in new[] { -38f, -22f })
        {
            brush.Circle(0, y, 4, brush.Colours.Ink);
            brush.Line(-1.8f, y - 1.8f, 1.8f, y + 1.8f, colour("grey/200"), 1.2f);
        }

        // The fork comes after the plate, so that its arch, with its top at -8, covers the plate's
        // lower end at 6.
        brush.Outline(Fork, brush.Colours.Ink, 15);
        brush.Outline(Fork, colour("grey/700"), 10);
    }

    private static void Shape(Brush brush, SKPath shape, SKColor colour)
    {
        brush.Fill(shape, colour);
        brush.Outline(shape, brush.Colours.Ink, Edge);
    }

    /// <summary>
    /// The ink edge is made of two nested rectangles, centred on the border of the given one: x =
    /// -9 and width 18 give ink from -10.2, 20.4 wide, and colour from -7.8, 15.6 wide. Width and
    /// height must therefore exceed Edge, and the radius must be at least half of it, or the inner
    /// values turn negative.
    /// </summary>
    private static void Box(Brush brush, float x, float y, float width, float height, SKColor colour, float radius)
    {
        brush.Rect(x - Edge / 2, y - Edge / 2, width + Edge, height + Edge, brush.Colours.Ink, radius + Edge / 2);
        brush.Rect(x + Edge / 2, y + Edge / 2, width - Edge, height - Edge, colour, radius - Edge / 2);
    }
}
