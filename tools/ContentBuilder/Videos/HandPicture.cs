/*
 * Draws the strumming hand in coordinates of its own, which Place moves and scales into the
 * picture. PaintStrumming shows it sweeping or lying flat, and PaintPicking puts four fingertips
 * at the strings; both end in Paint, which layers shadow, ink and skin. The finger arrays run from
 * the little finger to the thumb, and Paint depends on that order. Flat is computed from
 * Strumming, so it must stay declared after it.
 */
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>Draws the back of the strumming hand.</summary>
internal static class HandPicture
{
    /// <summary>
    /// From hand to picture units: the index fingertip at y 188 lands at 188 × 0.85 + 23.5 = 183.3
    /// when the height is 0.
    /// </summary>
    private const float Size = 0.85f;

    /// <summary>The position of the hand, at which the tip of the index finger is at the middle of the
    /// strings.</summary>
    private static readonly SKPoint Middle = new(16, 23.5f);

    private static readonly SKColor Skin = new(0xFFFFF3E2), Shadow = new(0x481E110B);

    private static readonly SKPath Back = SKPath.ParseSvgPathData(
        "M244 60C244 -6 272 -24 274 -60L270 -330H392L388 -60C390 -24 398 14 410 44L392 84H262C250 84 244 76 244 60Z");

    private static readonly string[] Pickers = ["Thumb", "Index finger", "Middle finger", "Ring finger"];

    /// <summary>The little, ring, middle and index finger, and the thumb, while the hand strums.</summary>
    private static readonly (SKPoint Root, SKPoint Tip, float Width)[] Strumming =
    [
        (new(262, 66), new(262, 92), 36), (new(298, 66), new(298, 108), 36), (new(335, 66), new(335, 126), 38),
        (new(374, 60), new(374, 188), 40), (new(392, 40), new(420, 96), 38),
    ];

    /// <summary>The fingers while they lie flat on the strings.</summary>
    private static readonly (SKPoint Root, SKPoint Tip, float Width)[] Flat =
    [
        .. Strumming.Zip([140f, 172, 184, 172, 96], static (finger, tip) =>
            (finger.Root, new SKPoint(finger.Tip.X, tip), finger.Width)),
    ];

    public static void PaintStrumming(Brush brush, float height, bool isInAir, bool isFlat)
    {
        brush.Canvas.Save();
        Place(brush, height);
        using SKPaint pale = new() { Color = SKColors.White.WithAlpha(isInAir ? (byte)150 : (byte)255) };
        // The layer fades the hand as a whole. With pale colours instead, overlapping fingers
        // would show through one another.
        if (isInAir)
            brush.Canvas.SaveLayer(pale);
        Paint(brush, isFlat ? Flat : Strumming, isInAir ? 26 : isFlat ? 4 : 10);
        if (isInAir)
            brush.Canvas.Restore();
        brush.Canvas.Restore();
    }

    /// <summary>Draws the hand with a finger at each string, and marks the one that plucks.</summary>
    public static void PaintPicking(Brush brush, int picked)
    {
        // A copy, because the tips are changed in place below and the array is shared by all
        // pictures.
        var fingers = Strumming.ToArray();
        for (var i = 0; i < Pickers.Length; i++)
        {
            // Pickers run from the thumb, the fingers towards it: string 0 takes finger 4, string
            // 3 takes finger 1, and the little finger stays as it is.
            ref var finger = ref fingers[fingers.Length - 1 - i];
            // Reverses Place for a height of 0, so that the picked tip lands on its string. The
            // others stop 12 units short.
            finger.Tip.Y = (StrumPicture.StringAt(i) - Middle.Y) / Size - (i == picked ? 0 : 12);
        }

        brush.Canvas.Save();
        Place(brush, 0);
        Paint(brush, fingers, 10);
        var tip = fingers[fingers.Length - 1 - picked].Tip;
        brush.Circle(tip.X, tip.Y, 14, brush.Colours["accent1"]);
        brush.Canvas.Restore();
        // Drawn after the canvas is restored, so the label is placed in picture units.
        brush.Label(Pickers[picked], 90, 34, 19, brush.Colours.Ink, SKColors.White);
    }

    private static void Place(Brush brush, float height)
    {
        brush.Canvas.Translate(Middle.X, Middle.Y + height);
        brush.Canvas.Scale(Size);
    }

    private static void Paint(Brush brush, (SKPoint Root, SKPoint Tip, float Width)[] fingers, float shadow)
    {
        brush.Canvas.Save();
        brush.Canvas.Translate(-shadow / 2, shadow);
        foreach (var (root, tip, width) in fingers)
            brush.Line(root.X, root.Y, tip.X, tip.Y, Shadow, width + 8);
        brush.Canvas.Restore();
        // All ink comes before any skin, so that the skin covers the lines where fingers join the
        // back. The fingers' ink is 12 wider, which leaves an edge of 6 on both sides.
        brush.Outline(Back, brush.Colours.Ink, 12);
        foreach (var (root, tip, width) in fingers)
            brush.Line(root.X, root.Y, tip.X, tip.Y, brush.Colours.Ink, width + 12);
        brush.Fill(Back, Skin);
        foreach (var (root, tip, width) in fingers)
            brush.Line(root.X, root.Y, tip.X, tip.Y, Skin, width);
        // Separates the four fingers again, with lines halfway between neighbours. A line ends 8
        // above the shorter tip: for tips at 92 and 108 it runs from 66 to 84.
        foreach (var (i, (x, y)) in new[] { (280f, 66f), (316.5f, 74), (354.5f, 82) }.Index())
            brush.Line(x, y, x, Math.Min(fingers[i].Tip.Y, fingers[i + 1].Tip.Y) - 8, brush.Colours.Ink, 7);
    }
}
