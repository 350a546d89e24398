using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>A button with an icon and a short summary.</summary>
internal sealed class SummaryChip
{
    private const float Radius = 16;

    private readonly RoundedImage _background = new() { Radius = Radius };
    private readonly TextLabel _words = Parts.Label("", "Button 2", "blue/700", vertical: VerticalAlignment.Middle);
    private readonly Icon _icon;

    /// <param name="part">The share of the row's width.</param>
    public SummaryChip(string icon, float part, Action clicked)
    {
        _icon = new() { Shape = Theme.Icon(icon) };
        _words.Wrap = false;
        Object = new(icon)
        {
            new LayoutElement { Preferred = new(0, -1), Flexible = new(part, -1) }, _background,
            new Button { Clicked = { clicked } }, new FocusRing { Radius = Radius }, new HoverShade { Radius = Radius },
            new SceneObject("Sign") { Anchored.Left(13, 22, 22), _icon },
            new SceneObject("Words") { Anchored.Inside(42, 0, 4, 0), _words },
        };
    }

    public SceneObject Object { get; }

    public void Show(string words, string ground, string colour)
    {
        _words.Text = words;
        _background.Colour = Theme.Colour(ground);
        _icon.Colour = _words.Colour = Theme.Colour(colour);
    }
}
