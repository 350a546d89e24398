namespace Tirro.UI;

/// <summary>Builds sliders.</summary>
internal static class Sliders
{
    public const float Height = 44;

    private const float LineHeight = 6;
    private const float KnobSize = 20;
    private const float KnobBorder = 5;

    /// <summary>Builds a slider from 0 to 1, whose range can be changed on its <see cref="Slider"/>.</summary>
    /// <param name="colour">The colour of the line and of the knob's border. If null, the line has the usual colour,
    /// and the knob has no border.</param>
    public static SceneObject Build(float value, Action<float> changed, RectNode? rect = null, string? colour = null)
    {
        rect ??= Anchored.Middle(372, Height);
        RectNode filled = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        var knob = Anchored.Left(0, KnobSize, KnobSize);
        knob.Pivot = new(0.5f);
        return new("Slider")
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta }, new FocusRing { Radius = 12 },
            new Slider { FillRect = filled, Knob = knob, Value = value, Changed = { changed } },
            // At both ends, half of the knob is outside the line.
            new SceneObject("Reach") { Anchored.Inside(-KnobSize / 2, 0, -KnobSize / 2, 0), new Touchable() },
            new SceneObject("Line")
            {
                new RectNode { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f), SizeDelta = new(0, LineHeight) },
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("bar-track") },
                new SceneObject("Filled")
                {
                    filled,
                    new RoundedImage
                    {
                        Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour ?? "action-primary"),
                    },
                },
            },
            new SceneObject("Knob")
            {
                knob, new RoundedImage
                {
                    Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2"),
                    Border = colour is null ? 0 : KnobBorder,
                    BorderColour = Theme.Colour(colour ?? "transparent"),
                },
            },
        };
    }
}
