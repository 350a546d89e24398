using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>Where the halves of the tuner stand: one above the other, or side by side on a wide screen.</summary>
internal static class TunerLayout
{
    private const float BarHeight = 68;

    /// <summary>The share of an upright page's height that the head of the ukulele takes.</summary>
    private const float HeadFraction = 0.435f;

    /// <summary>The space left and right of the advice.</summary>
    private const float Margin = 14;

    private const float WideInset = PageFrame.WideMargin - PageFrame.Margin;

    /// <summary>Positions the title and the buttons beside it. In a large window they have the margins of the other
    /// tabs.</summary>
    public static SceneObject PlaceHead(params IEnumerable<SceneObject> parts) => new SceneObject("Head")
    {
        RectNode.Fill(),
        Responsive.Layouts(RectNode.Fill(), RectNode.Fill(), Anchored.Inside(WideInset, 0, WideInset, 0)),
    }.With(parts);

    public static SceneObject PlaceModes(ModeSwitch modes) => BuildSlot("Modes", modes.Object,
        Anchored.Top(ModeSwitch.Height, BarHeight),
        Anchored.TopLeft(124, 12, ModeSwitch.Width, ModeSwitch.Height),
        Anchored.Top(ModeSwitch.Height, 12));

    /// <summary>Positions the button that leads on over the neck, above the navigation bar. At the top, notices about
    /// rewards would cover it.</summary>
    public static SceneObject PlaceContinueButton(SceneObject button) => BuildSlot("Leading on", button,
        Anchored.Bottom(Buttons.Height, PageFrame.BarHeight + 16),
        BuildArea(0.5f, 0, 1, 0, top: -24 - Buttons.Height, bottom: 24),
        BuildArea(0.5f, 0, 1, 0, top: -24 - Buttons.Height, bottom: 24));

    public static SceneObject PlaceMeter(TunerMeter meter) => BuildSlot("Meter", meter.Object,
        BuildArea(0, 0.556f, 1, 1, top: 124), BuildArea(0, 0.14f, 0.5f, 1, top: BarHeight),
        BuildArea(0, 0.4f, 0.5f, 1, top: 124));

    public static SceneObject PlaceHint(TextLabel hint)
    {
        // Enlarged like everything around it, since a learner who tunes sits further away from a large window.
        const float scale = 1.4f, inset = (1 - 1 / scale) / 4;
        RectNode upright = BuildArea(0, HeadFraction, 1, 0.556f, bottom: 52), low = BuildArea(0, 0, 0.5f, 0.14f),
            large = BuildArea(inset, 0.31f, 0.5f - inset, 0.39f);
        // The advice is laid out narrower, so that it is as wide as the left half once it is scaled up.
        large.Scale = new(scale);
        foreach (var rect in new[] { upright, low, large })
            rect.SizeDelta -= new Vector2(2 * Margin, 0);
        return new("Hint") { upright, Responsive.Layouts(upright, low, large), hint };
    }

    /// <summary>Positions the head of the ukulele. Its neck ends below the lower edge of the page.</summary>
    public static SceneObject PlaceInstrument(TunerHead head) => BuildSlot("Instrument", head.Object,
        BuildArea(0, 0, 1, HeadFraction, bottom: 58), BuildArea(0.5f, 0, 1, 1, top: BarHeight),
        BuildArea(0.5f, 0, 1, 0.82f));

    /// <summary>Builds an area of the page, into which content of a fixed size is scaled.</summary>
    private static SceneObject BuildSlot(
        string name, SceneObject content, RectNode upright, RectNode wide, RectNode tablet)
    {
        content.Add(new FillScaled());
        return new(name) { upright, Responsive.Layouts(upright, wide, tablet), content };
    }

    /// <summary>Builds the area between four fractions of the page's size, with margins at its top and
    /// bottom.</summary>
    private static RectNode BuildArea(
        float left, float bottomEdge, float right, float topEdge, float top = 0, float bottom = 0)
    {
        RectNode rect = new() { AnchorMin = new(left, bottomEdge), AnchorMax = new(right, topEdge) };
        rect.SetOffsets(new(0, bottom), new(0, -top));
        return rect;
    }
}
