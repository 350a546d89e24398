using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>A sign and a few words that lead to more.</summary>
internal sealed class SummaryChip
{
    private const float Radius = 16;

    private readonly RoundedImage _ground = new() { Radius = Radius };
    private readonly TextLabel _words = Parts.Label("", "Button 2", "blue/700", vertical: VerticalAlignment.Middle);
    private readonly Icon _sign;

    /// <param name="part">Of the room that there is.</param>
    public SummaryChip(string icon, float part, Action clicked)
    {
        _sign = new() { Shape = Looks.Icon(icon) };
        _words.Wrap = false;
        Object = new(icon)
        {
            new LayoutElement { Preferred = new(0, -1), Flexible = new(part, -1) }, _ground,
            new Button { Clicked = { clicked } }, new FocusRing { Radius = Radius }, new HoverShade { Radius = Radius },
            new SceneObject("Sign") { Place.Left(13, 22, 22), _sign },
            new SceneObject("Words") { Place.Inside(42, 0, 4, 0), _words },
        };
    }

    public SceneObject Object { get; }

    public void Show(string words, string ground, string colour)
    {
        _words.Text = words;
        _ground.Colour = Looks.Colour(ground);
        _sign.Colour = _words.Colour = Looks.Colour(colour);
    }
}
