/*
 * Builds a capsule-shaped button from an icon, a message and a small drawing of waves, and
 * restyles these parts in place when the state of hearing changes. The constructor assembles the
 * scene object once and passes clicks to the given action. After that, SetActive switches between
 * three looks: heard, not heard, and heard but drowned by the song. The class doesn't look at the
 * microphone itself, so the button shows the state it was last told.
 */
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The button that shows whether the learner is heard. It opens an explanation.</summary>
internal sealed class ChordDetectionSettingsButton
{
    private const float Height = 32;

    /// <summary>
    /// One bar is built per entry, in this order.
    /// </summary>
    private static readonly float[] WaveHeights = [5, 10, 14, 10, 5];

    private readonly TirrookeConfiguration _config;
    private readonly RoundedImage _background = new() { Radius = CornerRadius.Capsule };
    private readonly Icon _icon = new();
    private readonly TextLabel _message = Parts.Label("", "Button 2", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _waves = new("Waves")
    {
        new HorizontalGroup { Spacing = 2, Alignment = new(0, 0.5f), ControlSize = (false, false) },
    };

    public ChordDetectionSettingsButton(TirrookeConfiguration config, Action clicked)
    {
        _config = config;
        foreach (var height in WaveHeights)
        {
            _waves.Add(new SceneObject("Wave")
            {
                Anchored.Middle(2.5f, height),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
            });
        }

        Object = new("Microphone")
        {
            Anchored.Right(0, 0, Height), _background, new Button { Clicked = { clicked } }, new FocusRing(),
            new HoverShade(),
            new SizeToContent { Horizontal = Fit.Preferred },
            new HorizontalGroup { Padding = new(10, 0), Spacing = 6, Alignment = new(0.5f, 0.5f) },
            new SceneObject("Icon") { new LayoutElement { Preferred = new(18) }, _icon },
            new SceneObject("Message") { _message }, _waves,
        };
        // Gives the icon, message and colours their first values, so the button starts as not
        // heard until its owner reports otherwise.
        SetActive(false);
    }

    public SceneObject Object { get; }

    /// <param name="isHeard">Whether the microphone works.</param>
    /// <param name="isSongTooLoud">Whether the song drowns the learner all the same.</param>
    public void SetActive(bool isHeard, bool isSongTooLoud = false)
    {
        // Loudness matters only while the microphone works: if isHeard is false, isSongTooLoud is
        // ignored and the disabled look wins.
        if (isHeard && isSongTooLoud)
        {
            _background.Colour = Theme.Colour("yellow/50");
            _icon.Shape = Theme.Icon("microphone");
            _icon.Colour = _message.Colour = Theme.Colour("text-primary");
            _message.Text = "Song too loud";
            _waves.Active = false;
            return;
        }

        // Sets again everything that the branch above changes, so nothing of the loud look remains
        // after it.
        _background.Colour = Theme.Colour(isHeard ? "surface-success" : "surface-sunken");
        _icon.Shape = Theme.Icon(isHeard ? "microphone" : "microphone-off");
        _icon.Colour = isHeard ? _config.RecEnabledColor : Theme.Colour("mic-off");
        _message.Text = isHeard ? _config.TrackingActiveButtonText : _config.TrackingDisabledButtonText;
        _message.Colour = isHeard ? _config.RecEnabledColor : Theme.Colour("text-secondary");
        _waves.Active = isHeard;
    }
}
