/*
 * Pairs a label that stays in place with an arrow that is active only while the hint applies.
 * Build creates the component with its scene object, and Show then switches the style.
 */
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>"Too low" or "Too high", with an arrow that shows where the string has to go.</summary>
public sealed class TunerHint : Component
{
    private readonly TextLabel _label;
    private readonly SceneObject _arrow;

    private TunerHint(string text, string icon)
    {
        _label = Parts.Label(text, "Title 3", vertical: VerticalAlignment.Middle);
        _arrow = Parts.Icon(icon, Anchored.Middle(18, 18), "tuner-off").With(new LayoutElement { Preferred = new(18) });
        // Show(false) would do nothing if the arrow were already inactive, and the label would
        // stay unstyled.
        ApplyStyle(false);
    }

    internal static SceneObject Build(string text, string icon, RectNode rect, float alignment, out TunerHint hint)
    {
        hint = new(text, icon);
        return new(text)
        {
            rect, hint, new HorizontalGroup { Spacing = 4, Alignment = new(alignment, 0.5f) }, hint._arrow,
            new SceneObject("Text") { hint._label },
        };
    }

    /// <summary>
    /// The arrow itself holds the state, so switching it anywhere but in ApplyStyle would leave the
    /// label's colour and weight behind.
    /// </summary>
    public bool IsActive => _arrow.Active;

    public void Show(bool isActive)
    {
        if (isActive != _arrow.Active)
            ApplyStyle(isActive);
    }

    private void ApplyStyle(bool isActive)
    {
        _arrow.Active = isActive;
        _label.Colour = ColorStyler.GetColor(isActive ? "tuner-off" : "tuner-idle");
        _label.Weight = isActive ? FontWeight.SemiBold : FontWeight.Medium;
    }
}
