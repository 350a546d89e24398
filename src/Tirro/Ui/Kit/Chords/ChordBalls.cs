namespace Tirro.UI;

/// <summary>Builds chord balls of any size.</summary>
internal static class ChordBalls
{
    public static ChordBall Build(RectNode place, string chord = "", float pulseReach = 3)
    {
        var size = place.SizeDelta.X;
        RoundedImage fill = new() { Radius = CornerRadius.Capsule }, sphere = new() { Radius = CornerRadius.Capsule };
        Ring outline = new() { Thickness = size * 0.05f };
        ColorStyler fillStyler = new() { StyleKey = "transparent" }, outlineStyler = new() { StyleKey = "transparent" };
        var major = Name(size * 0.46f);
        var few = Name(size * 0.4f);
        var root = Name(size * 0.3f);
        var rest = Name(size * 0.3f);
        var wrap = RectNode.Fill();
        TextLabel[] labels = [major, few, root, rest];
        ColorStyler[] textStylers = [.. labels.Select(static _ => new ColorStyler { StyleKey = "text-on-chord" })];
        ChordBall ball = new()
        {
            TextMajor = major, TextShort = few, TextLong0 = root, TextLong1 = rest, FillStyler = fillStyler,
            OutlineStyler = outlineStyler, TextStylers = textStylers, PulsatorSphere = sphere, MainContentWrap = wrap,
            PulseReach = pulseReach,
        };
        _ = new SceneObject("Chord ball")
        {
            place, ball,
            new SceneObject("Pulse") { RectNode.Fill(), new Group { IsHitTestVisible = false, Alpha = 0.5f }, sphere },
            new SceneObject("Content")
            {
                wrap,
                new SceneObject("Fill") { RectNode.Fill(), fill, fillStyler },
                new SceneObject("Outline") { RectNode.Fill(), outline, outlineStyler },
                new SceneObject("Letter") { RectNode.Fill(), major, textStylers[0] },
                new SceneObject("Short name") { RectNode.Fill(size * 0.06f), few, textStylers[1] },
                new SceneObject("Root") { Line(0.14f), root, textStylers[2] },
                new SceneObject("Type") { Line(-0.14f), rest, textStylers[3] },
            },
        };
        ball.PulsatorColor = Theme.Colour("accent1");
        ball.Chord = chord;
        return ball;

        RectNode Line(float up) => Anchored.Middle(size * 0.84f, size * 0.34f, 0, size * up);
    }

    private static TextLabel Name(float size)
    {
        var label = Parts.Label("", "Chord 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        label.Style = label.Style with { Size = size, LineHeight = size * 1.1f, LetterSpacing = -size / 40 };
        label.Wrap = false;
        label.MinSize = size / 2;
        return label;
    }
}
