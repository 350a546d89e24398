/*
 * Builds the object tree of a ChordBall and connects the ball to its labels, stylers and pulse.
 * Build derives the sizes of text and outline from the width of the given rectangle. It creates
 * the parts first, passes them to the ball, places the same instances in the tree, and sets the
 * chord last, which fills in the texts and colours.
 */
namespace Tirro.UI;

/// <summary>Builds chord balls, which are circles with the name of a chord.</summary>
internal static class ChordBalls
{
    /// <summary>
    /// The rectangle needs a width of its own in SizeDelta. One that stretches with its parent
    /// holds a difference there, such as 0, and all sizes would follow from that.
    /// </summary>
    public static ChordBall Build(RectNode rect, string chord = "", float pulseReach = 3)
    {
        // For a width of 100, the outline is 5 thick, and the text sizes are 46 for one character,
        // 40 for two or three, and 30 for both lines of longer names.
        var size = rect.SizeDelta.X;
        RoundedImage fill = new() { Radius = CornerRadius.Capsule }, sphere = new() { Radius = CornerRadius.Capsule };
        Ring outline = new() { Thickness = size * 0.05f };
        // Stays transparent while the chord is empty, because the ball then leaves its style keys
        // alone.
        ColorStyler fillStyler = new() { StyleKey = "transparent" }, outlineStyler = new() { StyleKey = "transparent" };
        var major = BuildLabel(size * 0.46f);
        var shortName = BuildLabel(size * 0.4f);
        var root = BuildLabel(size * 0.3f);
        var suffix = BuildLabel(size * 0.3f);
        var wrap = RectNode.Fill();
        // The stylers are made in this order and are paired with the labels by index in the tree
        // below, so a new label must keep both in step.
        TextLabel[] labels = [major, shortName, root, suffix];
        ColorStyler[] textStylers = [.. labels.Select(static _ => new ColorStyler { StyleKey = "text-on-chord" })];
        ChordBall ball = new()
        {
            TextMajor = major, TextShort = shortName, TextLong0 = root, TextLong1 = suffix, FillStyler = fillStyler,
            OutlineStyler = outlineStyler, TextStylers = textStylers, PulsatorSphere = sphere, MainContentWrap = wrap,
            PulseScale = pulseReach,
        };
        // Callers reach this object as "ball.Object".
        _ = new SceneObject("Chord ball")
        {
            rect, ball,
            new SceneObject("Pulse") { RectNode.Fill(), new Group { IsHitTestVisible = false, Alpha = 0.5f }, sphere },
            new SceneObject("Content")
            {
                wrap,
                new SceneObject("Fill") { RectNode.Fill(), fill, fillStyler },
                new SceneObject("Outline") { RectNode.Fill(), outline, outlineStyler },
                new SceneObject("Letter") { RectNode.Fill(), major, textStylers[0] },
                new SceneObject("Short name") { RectNode.Fill(size * 0.06f), shortName, textStylers[1] },
                new SceneObject("Root") { Line(0.14f), root, textStylers[2] },
                new SceneObject("Type") { Line(-0.14f), suffix, textStylers[3] },
            },
        };
        ball.PulsatorColor = Theme.Colour("accent1");
        // Needs the finished labels and stylers, as the setter writes to them. "C#m7" becomes four
        // characters with a printed sharp, so the root shows C with the sharp and the line below
        // shows "m7".
        ball.Chord = chord;
        return ball;

        // At a width of 100, the two lines are 34 high with their centres 14 above and below the
        // middle, so their boxes overlap by 6.
        RectNode Line(float up) => Anchored.Middle(size * 0.84f, size * 0.34f, 0, size * up);
    }

    private static TextLabel BuildLabel(float size)
    {
        var label = Parts.Label("", "Chord 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        // Changes a copy of the style, with spacing in proportion to the size: a size of 40 gives
        // a line height of 44 and a letter spacing of -1.
        label.Style = label.Style with { Size = size, LineHeight = size * 1.1f, LetterSpacing = -size / 40 };
        label.Wrap = false;
        label.MinSize = size / 2;
        return label;
    }
}
