/*
 * Builds a clickable chip for a row of chips and lets its owner change the text and colours. The
 * constructor makes the whole object once; Show only updates the label, background and icon that
 * it keeps. The label is empty until Show is called, so the owner calls it after construction.
 */
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>A button with an icon and a short summary.</summary>
internal sealed class SummaryChip
{
    private const float Radius = 16;

    private readonly RoundedImage _background = new() { Radius = Radius };
    private readonly TextLabel _label = Parts.Label("", "Button 2", "blue/700", vertical: VerticalAlignment.Middle);
    private readonly Icon _icon;

    /// <param name="widthShare">The share of the row's width. In a large window all chips are equally wide.</param>
    public SummaryChip(string icon, float widthShare, Action clicked)
    {
        _icon = new() { Shape = Theme.Icon(icon) };
        _label.Wrap = false;
        Object = new(icon)
        {
            BuildWidth(widthShare), new UIComponentLayoutElementModifier
            {
                LayoutElementConfigs =
                [
                    new(LayoutType.Any, BuildWidth(widthShare)), new(LayoutType.TabletAny, BuildWidth(0.5f)),
                ],
            },
            _background,
            new Button { Clicked = { clicked } }, new FocusRing { Radius = Radius }, new HoverShade { Radius = Radius },
            new SceneObject("Icon") { Anchored.Left(13, 22, 22), _icon },
            new SceneObject("Words") { Anchored.Inside(42, 0, 4, 0), _label },
        };
    }

    public SceneObject Object { get; }

    /// <summary>
    /// A preferred width of 0 leaves the text's length out of the division, so that only the shares
    /// count: shares of 1 and 2 split 300 units into 100 and 200.
    /// </summary>
    private static LayoutElement BuildWidth(float share) => new()
    {
        Preferred = new(0, -1), Flexible = new(share, -1),
    };

    public void Show(string text, string background, string colour)
    {
        _label.Text = text;
        _background.Colour = Theme.Colour(background);
        _icon.Colour = _label.Colour = Theme.Colour(colour);
    }
}
