using System.Numerics;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>A picture of the hand at the neck, with the chord that it fingers.</summary>
internal sealed record NeckPicture(string Strings, float FretHeight) : Picture
{
    private static readonly SKPath Palm =
        SKPath.ParseSvgPathData("M446 88C476 88 498 80 530 62V318C498 298 476 288 444 288Z");

    /// <summary>The part of a finger that is straight, from the hand on.</summary>
    private const float Bend = 0.42f;

    private static readonly SKColor Skin = new(0xFFFFF3E2), Shadow = new(0x421E110B);

    public required string Chord { get; init; }

    /// <summary>The chord that <see cref="Chord"/> follows; empty if there is none.</summary>
    public required string Former { get; init; }

    public required Vector4 Ringing { get; init; }

    public required (int, int, int, int) Frets { get; init; }

    public required (Finger Index, Finger Middle, Finger Ring) Fingers { get; init; }

    /// <summary>The finger whose name is shown, its next position, and whether it is still waiting to move. The number
    /// is 0 if there is none.</summary>
    public required (int Number, Finger Target, bool IsWaiting) Called { get; init; }

    private (int Number, Finger Finger)[] Hand =>
        [(1, Fingers.Index), (2, Fingers.Middle), (3, Fingers.Ring), (4, Finger.Resting(4))];

    public override void Paint(Brush brush)
    {
        var chordColour = Chord.Length > 0 ? brush.Colours.OfChord(Chord) : brush.Colours["accent1"];
        Neck.Paint(brush, Strings, FretHeight);
        Neck.PaintStrings(brush, Ringing, [Frets.Item1, Frets.Item2, Frets.Item3, Frets.Item4], FretHeight);
        PaintHand(brush, chordColour);
        if (Called is { Number: > 0, IsWaiting: true, Target.IsDown: true })
            PaintTarget(brush, Called.Target, chordColour);
        if (Called.Number > 0)
            PaintCall(brush);
        foreach (var (number, finger) in Hand.Where(static finger => finger.Finger.Stays))
            PaintStays(brush, number, finger);
        brush.ChordSide(Chord, Former, 42);
    }

    private static void PaintTarget(Brush brush, Finger target, SKColor colour)
    {
        const float radius = 24;
        SKRect place = new(
            target.Tip.X - radius, target.Tip.Y - radius, target.Tip.X + target.Reach + radius, target.Tip.Y + radius);
        using SKPathBuilder ring = new();
        ring.AddRoundRect(new SKRoundRect(place, radius));
        using var shape = ring.Detach();
        brush.Fill(shape, colour.WithAlpha(71));
        brush.Outline(shape, colour, 4, 8.4f, 6.7f);
    }

    /// <summary>Draws the fingers over one another. The one that reaches furthest is the lowest.</summary>
    private void PaintHand(Brush brush, SKColor colour)
    {
        var ink = brush.Colours.Ink;
        var hand = Hand.OrderBy(static finger => finger.Finger.Tip.X).ToArray();
        foreach (var (number, finger) in hand)
        {
            brush.Canvas.Save();
            brush.Canvas.Translate(-2.4f - 4 * finger.Lift, 6 + 10 * finger.Lift);
            PaintFinger(brush, number, finger, Shadow, 52);
            brush.Canvas.Restore();
        }

        brush.Outline(Palm, ink, 12);
        foreach (var (number, finger) in hand)
        {
            PaintFinger(brush, number, finger, ink, 56);
            PaintFinger(brush, number, finger, Skin, 44);
            PaintJoints(brush, finger);
            if (finger.IsDown || Called.IsWaiting && Called.Number == number)
            {
                var isOfFormerChord = finger.IsLeaving && Former.Length > 0;
                PaintTip(brush, number, finger, isOfFormerChord ? brush.Colours.OfChord(Former) : colour);
            }
        }

        brush.Fill(Palm, Skin);
        foreach (var y in new[] { 136f, 188, 240 })
            brush.Line(440, y, 456, y, ink, 8);
    }

    private static void PaintFinger(Brush brush, int number, Finger finger, SKColor colour, float width)
    {
        var (root, tip) = (Finger.Roots[number], finger.Tip);
        using SKPathBuilder bone = new();
        bone.MoveTo(root.X, root.Y);
        // A flat finger bends only beside the neck.
        var bend = finger.Reach > 0 ? tip.X + finger.Reach + 34 : tip.X;
        bone.QuadTo(root.X - (root.X - bend) * Bend, root.Y, bend, tip.Y);
        bone.LineTo(tip.X, tip.Y);
        using var way = bone.Detach();
        brush.Outline(way, colour, width);
    }

    private static void PaintJoints(Brush brush, Finger finger)
    {
        for (var x = finger.Tip.X + 104; x < 400 && finger.Tip.X < 340 && finger.Reach == 0; x += 106)
        {
            var y = finger.Tip.Y;
            using SKPathBuilder fold = new();
            fold.MoveTo(x, y - 9);
            fold.QuadTo(x - 4, y, x, y + 9);
            using var way = fold.Detach();
            brush.Outline(way, brush.Colours.Ink.WithAlpha(60), 3.5f);
        }
    }

    /// <summary>Writes "stays" along a finger, so that it covers no other.</summary>
    private static void PaintStays(Brush brush, int number, Finger finger)
    {
        var way = Finger.Roots[number] - finger.Tip;
        brush.Canvas.Save();
        brush.Canvas.Translate(finger.Tip.X, finger.Tip.Y);
        if (finger.Reach == 0)
            brush.Canvas.RotateRadians(MathF.Atan2(way.Y, (1 - Bend) * way.X));
        brush.Text("stays", 48, 6, 17, brush.Colours.Ink);
        brush.Canvas.Restore();
    }

    private static void PaintTip(Brush brush, int number, Finger finger, SKColor colour)
    {
        if (finger.Reach > 0)
            brush.Rect(finger.Tip.X - 15, finger.Tip.Y - 15, finger.Reach + 30, 30, colour.WithAlpha(140), 15);
        brush.Circle(finger.Tip.X, finger.Tip.Y, 19, colour);
        brush.Text($"{number}", finger.Tip.X, finger.Tip.Y + 7.5f, 21, brush.Colours.Ink);
    }

    /// <summary>Draws the name of the finger that moves beside its next position, unless another finger is there, and
    /// an arrow to that position.</summary>
    private void PaintCall(Brush brush)
    {
        var (number, target, isWaiting) = Called;
        var finger = Hand[number - 1].Finger.Tip;
        // The number of a finger that lifts stays in view. One that reaches far has room for its name.
        var named = target.IsDown || finger.X < 200 ? target.Tip : finger;
        var isFree = (!target.IsDown || named.X > 270) && !Hand.Any(other =>
            other.Number != number && other.Finger.IsDown && Math.Abs(other.Finger.Tip.Y - named.Y) < 60
            && other.Finger.Tip.X < named.X);
        if (isFree && isWaiting)
            brush.Label(Finger.Names[number], named.X - 104, named.Y, 18, brush.Colours.Ink, SKColors.White);
        else
            brush.Label(Finger.Names[number], 408, 42, 16, brush.Colours.Ink, SKColors.White);
        if (!isWaiting || !target.IsDown)
            return;
        var place = target.Tip with { X = target.Tip.X + target.Reach };
        var isBarred = Hand.Any(other => other.Number != number && other.Finger.IsDown && other.Finger.Tip.X > place.X
            && other.Finger.Tip.X < finger.X && Math.Abs(other.Finger.Tip.Y - place.Y) < 30);
        PaintWay(brush, finger, place, isBarred);
    }

    /// <summary>Draws an arrow from a finger to its next position. It is curved if that is near, or if another finger
    /// is in between.</summary>
    private static void PaintWay(Brush brush, Vector2 finger, Vector2 place, bool isBarred)
    {
        if (finger.X - place.X < 30)
            return;
        var (from, to) = (finger + new Vector2(-34, 0), place + new Vector2(36, 0));
        var over = (from + to) / 2 - new Vector2(0, isBarred ? 64 : 0);
        if (finger.X - place.X < 110)
        {
            var isBelow = finger.Y > place.Y + 30;
            (from, to) = isBelow
                ? (finger + new Vector2(-34, 6), place + new Vector2(0, 32))
                : (finger + new Vector2(-16, -38), place + new Vector2(0, -32));
            over = isBelow ? new(to.X, from.Y + 4) : new((from.X + to.X) / 2, Math.Min(from.Y, to.Y) - 24);
        }

        using SKPathBuilder bow = new();
        bow.MoveTo(from.X, from.Y);
        bow.QuadTo(over.X, over.Y, to.X, to.Y);
        using var way = bow.Detach();
        var direction = to - over;
        var degrees = MathF.Atan2(direction.Y, direction.X) * 180 / MathF.PI;
        foreach (var (colour, width) in new[] { (brush.Colours.Ink, 12f), (SKColors.White, 6) })
        {
            brush.Outline(way, colour, width);
            brush.ArrowHead(to.X, to.Y, degrees, 10, colour, width);
        }
    }
}
