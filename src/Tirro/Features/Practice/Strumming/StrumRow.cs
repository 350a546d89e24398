/*
 * Builds a card as a tree of scene objects and returns the indicator that runs it. The indicator
 * gets methods that build strokes, not finished strokes, and the container to hold them. Each
 * visible stroke has a plain and a lit version of its sign and count, sorted into groups and lists
 * by which its component can switch between them. The progress line is built along with the card,
 * and its mover goes to the caller through the out parameter.
 */
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Builds the card that shows the strokes of a strumming pattern.</summary>
internal static class StrumRow
{
    public const float Width = 372;
    public const float Height = 142;

    /// <summary>
    /// Moves the sign up from the middle to make room for the count below. In a card of height 142
    /// with a margin of 12, the strokes are 118 high, 59 either way from the middle. The sign
    /// reaches from 11 - 46 = -35 to 11 + 46 = 57, which leaves 24 at the bottom for the count's
    /// 20.
    /// </summary>
    private const float SignOffsetY = 11;
    private const float SignHeight = 92;

    /// <summary>How far a stroke may overlap its neighbours. Its arrow leaves space at the edges.</summary>
    private const float SignOverlap = 3;

    /// <summary>Builds the card, with a line below the strokes that grows while the pattern plays.</summary>
    public static StrumIndicator Build(RectNode rect, out StrummingSliderMover slider)
    {
        SceneObject strokes = new("Strokes")
        {
            RectNode.Fill(12), new HorizontalGroup { ForceExpand = (true, true), ControlSize = (true, true) },
        };
        StrumIndicator row = new()
        {
            StrumArray = strokes, DownstrokePrefab = static () => BuildStroke("arrow-down"),
            UpstrokePrefab = static () => BuildStroke("arrow-up"), InvisibletrokePrefab = BuildInvisibleStroke,
        };
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Pattern")
        {
            rect, new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") }, row, strokes,
            BuildLine(out slider),
        };
        return row;
    }

    private static SceneObject BuildLine(out StrummingSliderMover slider)
    {
        // The pivot is at the left end, so a growing horizontal scale extends the line to the
        // right. It starts at 0, which hides the line until it is scaled.
        var line = RectNode.Fill();
        line.Pivot = new(0, 0.5f);
        line.Scale = new(0, 1);
        // Anchored to the right end of its parent, the line, so it stays at the tip as the line
        // grows.
        RectNode head = new() { Anchor = new(1, 0.5f), SizeDelta = new(8, 8) };
        slider = new() { SliderMover = line, SliderHead = head };
        return new("Progress line")
        {
            Anchored.Bottom(3, 5, 12), slider,
            new SceneObject("Line")
            {
                line, new RoundedImage { Colour = Theme.Colour("strum") },
                new SceneObject("Head")
                {
                    head, new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("strum") },
                },
            },
        };
    }

    private static StrokeRepresentationImplementation BuildStroke(string arrow)
    {
        // The lit groups start transparent and the plain ones visible, so a new stroke looks as if
        // it hasn't been played. Sign and count need separate groups because they are in separate
        // objects.
        Group lit = new() { Alpha = 0 };
        Group plain = new();
        Group litCountGroup = new() { Alpha = 0 };
        Group plainCountGroup = new();
        var count = BuildCountLabel("text-tertiary");
        var litCount = BuildCountLabel("strum");
        var struck = Parts.Icon(arrow, Anchored.Middle(38, 38), "text-primary").With(plain);
        SceneObject passed = new("Passed by")
        {
            Anchored.Middle(8, 8),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("grey/400") },
        };
        // The cross gets a group of its own, which the FadeAwayCG list below fetches again with
        // GetOrAdd.
        var damped = Parts.Icon("close", Anchored.Middle(38, 38), "text-primary").With(new Group());
        var litArrow = Parts.Icon(arrow, Anchored.Middle(38, 38), "strum");
        var litCross = Parts.Icon("close", Anchored.Middle(38, 38), "strum");
        // Each list of graphics holds one kind of sign: arrows, dot or crosses. Arrows and crosses
        // come in a plain and a lit version, so a change of kind must reach both.
        StrokeRepresentationImplementation stroke = new()
        {
            HighlightCG = [lit, litCountGroup], FadeAwayCG = [plain, damped.GetOrAdd<Group>(), plainCountGroup],
            InactiveGraphic = [struck, litArrow], DisabledGraphics = [passed], MutedGraphic = [damped, litCross],
            CountGraphic = [count, litCount],
        };
        // Spans the full width of the stroke and 3 more on each side, at a fixed height of 92.
        RectNode signRect = new() { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f) };
        signRect.SetOffsets(new(-SignOverlap, SignOffsetY - SignHeight / 2),
            new(SignOverlap, SignOffsetY + SignHeight / 2));
        _ = new SceneObject("Stroke")
        {
            new LayoutElement { Preferred = Vector2.One }, stroke,
            // Shrinks if the pattern has many strokes.
            new SceneObject("Room")
            {
                signRect, new SceneObject("Sign")
                {
                    Anchored.Middle(40, SignHeight), new FillScaled(),
                    new SceneObject("Lit")
                    {
                        RectNode.Fill(), lit,
                        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("coral/100") },
                        litArrow, litCross,
                    },
                    struck, passed, damped,
                },
            },
            new SceneObject("Count") { Anchored.Bottom(20), plainCountGroup, count },
            new SceneObject("Count now") { Anchored.Bottom(20), litCountGroup, litCount },
        };
        // The caller gets only the component, through which the object built above can be reached.
        return stroke;
    }

    private static TextLabel BuildCountLabel(string colour) =>
        Parts.Label("", "Stroke count", colour, HorizontalAlignment.Center, VerticalAlignment.Middle);

    /// <summary>Builds an invisible stroke, which takes the same space.</summary>
    private static StrokeRepresentationImplementation BuildInvisibleStroke()
    {
        // Has the same layout element as a visible stroke, so the group gives it an equal share of
        // the width, but it has no graphics or groups.
        StrokeRepresentationImplementation stroke = new();
        _ = new SceneObject("Stroke") { new LayoutElement { Preferred = Vector2.One }, stroke };
        return stroke;
    }
}
