/*
 * Holds one option as a scene object: a Toggle with a centred row of an optional icon and a text.
 * Show colours both by whether the option is chosen, so it must run once after construction and
 * again after each change of the choice.
 */
namespace Tirro.UI;

/// <summary>An option of a segmented control, with a text and an optional icon.</summary>
internal sealed class Segment
{
    /// <summary>
    /// Kept, like the icon, because Show recolours it later.
    /// </summary>
    private readonly TextLabel _label;
    private readonly Icon? _icon;

    public Segment(string title, string? icon, RectNode rect)
    {
        _label = Parts.Label(title, "Button 2");
        _icon = icon is null ? null : new Icon { Shape = Theme.Icon(icon) };
        SceneObject content = new("Content")
        {
            RectNode.Fill(), new HorizontalGroup { Spacing = 8, Alignment = new(0.5f, 0.5f) },
        };
        if (_icon is not null)
            content.Add(new SceneObject("Icon") { new LayoutElement { Preferred = new(18) }, _icon });
        content.Add(new SceneObject("Text") { _label });
        Object = new(title) { rect, new Touchable(), Toggle, new FocusRing(), content };
    }

    public SceneObject Object { get; }

    /// <summary>
    /// Created before the body of the constructor runs, which adds it to the object.
    /// </summary>
    public Toggle Toggle { get; } = new();

    public void Show(bool isChosen, Segments.Style style)
    {
        _label.Colour = Theme.Colour(isChosen ? style.Text : style.Unselected);
        _icon?.Colour = Theme.Colour(isChosen ? style.Icon : style.Unselected);
    }
}
