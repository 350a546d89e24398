/*
 * Builds a switch from four layers, a track and a knob for each of the two states. BuildLayer
 * returns each layer as an object for the scene and as a style for the ToggleButton, which takes
 * its first state from isOn and reports changes to the caller.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds switches that turn a setting on and off.</summary>
internal static class Switches
{
    public const float Width = 52;
    public const float Height = 32;

    private const float KnobSize = 26;
    /// <summary>
    /// The gap around the knob: (32 - 26) / 2 = 3.
    /// </summary>
    private const float Inset = (Height - KnobSize) / 2;

    /// <summary>Builds a switch. Without <paramref name="isOn"/> it is off until its state is set.</summary>
    public static SceneObject Build(Func<bool>? isOn, Action<bool> changed, RectNode rect)
    {
        var (trackOn, trackOnStyle) = BuildLayer("On", RectNode.Fill(), "switch-on-track");
        var (trackOff, trackOffStyle) = BuildLayer("Off", RectNode.Fill(), "switch-off-track");
        var (knobOn, knobOnStyle) = BuildLayer("Knob on", Anchored.Right(Inset, KnobSize, KnobSize), "switch-knob");
        // Measured from the right as well: 52 - 26 - 3 = 23, which leaves the gap of 3 on the
        // left.
        var (knobOff, knobOffStyle) = BuildLayer(
            "Knob off", Anchored.Right(Width - KnobSize - Inset, KnobSize, KnobSize), "switch-knob");
        return new("Switch")
        {
            rect, new Touchable(), new Button(), new FocusRing(),
            new ToggleButton
            {
                BackgroundOn = trackOnStyle, BackgroundOff = trackOffStyle, CircleOn = knobOnStyle,
                CircleOff = knobOffStyle,
                GetInitialState = isOn, OnStateChanged = { changed },
            },
            trackOn, trackOff, knobOn, knobOff,
        };
    }

    private static (SceneObject, ToggleButton.PartStyle) BuildLayer(string name, RectNode rect, string colour)
    {
        Group group = new();
        RoundedImage image = new() { Radius = CornerRadius.Capsule };
        if (colour == "switch-knob")
            image.Shadow = Theme.Elevation("1");
        // The object and the style share the same group and image, so a change through the style
        // is visible on the object. The image gets no colour here; the style carries its name.
        return (new(name) { rect, group, image }, new(group, (image, colour)));
    }
}
