/*
 * Paints one tall gradient behind a scrolling list and moves it with the content. Show turns the
 * sections into colour stops and sizes the strip; Follow places it, both after Show and whenever
 * the view moves while this behaviour is enabled.
 */
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>The colours behind the path, which blend into one another. They move along with the cards.</summary>
internal sealed class PathGround : LifecycleBehaviour
{
    private const float Blend = 120;

    private readonly RectNode _place = Place.Top(0);
    private readonly RoundedImage _look = new();
    private readonly ScrollView _view;
    private readonly float _top;

    public PathGround(ScrollView view, float top)
    {
        (_view, _top) = (view, top);
        Scene = new("Ground")
        {
            RectNode.Fill(), new Mask(), new RoundedImage { Colour = Looks.Colour("surface-page") }, this,
            new SceneObject("Colours") { _place, _look },
        };
    }

    public SceneObject Scene { get; }

    /// <summary>Without any the page is plain.</summary>
    public void Show(IReadOnlyList<GradientSection> sections, float height)
    {
        _look.Object.Active = sections.Count > 0;
        // At least as high as the viewport, so that a short page is covered too.
        var whole = Math.Max(height, _view.Viewport.Height) + _top;
        List<(float At, Colour Colour)> stops = [(0, Looks.Colour("yellow/300"))];
        foreach (var (beginsAt, colour) in sections)
        {
            // Holds the previous colour until shortly before the next section. With _top 100,
            // sections at 0 and 600 give stops at 220, 640 and 820; Math.Max keeps the stops in
            // order when sections are short, provided that they come sorted.
            if (stops.Count > 1)
                stops.Add((Math.Max(stops[^1].At, beginsAt + _top - Blend / 2), stops[^1].Colour));
            stops.Add((beginsAt + _top + Blend, colour));
        }

        _place.Height = whole;
        _look.Gradient =
            new(90, [.. stops.Select(stop => new Gradient.Stop(Math.Min(1, stop.At / whole), stop.Colour))]);
        Follow();
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_view.Moved, _ => Follow());
    }

    /// <summary>Pulled beyond its edge the page has no gap there.</summary>
    private void Follow() => _place.Position = new(0, Math.Max(0, _view.Content.Position.Y));
}
