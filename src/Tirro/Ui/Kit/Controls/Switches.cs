using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>The switch of the house: a knob on a track, green while on.</summary>
internal static class Switches
{
    public const float Width = 52;
    public const float Height = 32;

    private const float KnobSize = 26;
    private const float Inset = (Height - KnobSize) / 2;

    /// <summary>Without a state of its own it is off until somebody sets it.</summary>
    public static SceneObject Build(Func<bool>? isOn, Action<bool> changed, RectNode place)
    {
        var (trackOn, showsOn) = Layer("On", RectNode.Fill(), "switch-on-track");
        var (trackOff, showsOff) = Layer("Off", RectNode.Fill(), "switch-off-track");
        var (knobOn, slidesOn) = Layer("Knob on", Anchored.Right(Inset, KnobSize, KnobSize), "switch-knob");
        var (knobOff, slidesOff) = Layer("Knob off", Anchored.Right(Width - KnobSize - Inset, KnobSize, KnobSize), "switch-knob");
        return new("Switch")
        {
            place, new Touchable(), new Button(), new FocusRing(),
            new ToggleButton
            {
                BackgroundOn = showsOn, BackgroundOff = showsOff, CircleOn = slidesOn, CircleOff = slidesOff,
                GetInitialState = isOn, OnStateChanged = { changed },
            },
            trackOn, trackOff, knobOn, knobOff,
        };
    }

    private static (SceneObject, ToggleButton.PartStyle) Layer(string name, RectNode place, string colour)
    {
        Group group = new();
        RoundedImage image = new() { Radius = CornerRadius.Capsule };
        if (colour == "switch-knob")
            image.Shadow = Theme.Elevation("1");
        return (new(name) { place, group, image }, new(group, (image, colour)));
    }
}
