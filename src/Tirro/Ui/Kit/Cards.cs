using Orvo.UI.Visual;

namespace Tirro.UI;

/// White ground for what belongs together.
public static class Cards
{
    public const float Padding = 16;
    public const float Radius = 20;

    /// As large as its place.
    public static SceneObject Card(string name, RectNode place) => new(name)
    {
        place, new RoundedImage { Radius = Radius, Shadow = Looks.Elevation("1") },
    };

    /// Leads somewhere as a whole.
    public static SceneObject Leading(string name, Action clicked, float height)
    {
        RoundedImage look = new() { Radius = Radius, Shadow = Looks.Elevation("1") };
        return new(name)
        {
            Place.Middle(372, height), new LayoutElement { Preferred = new(-1, height) }, look, new Button(),
            new FocusRing { Radius = Radius }, new HoverShade { Radius = Radius },
            new SimpleButtonGradient { Ground = look, EnabledColor = Colour.White, OnClick = { clicked } },
            Parts.Icon("forward", Place.Right(14, 20, 20), "grey/500"),
        };
    }

    /// As high as what stands in it, one below the other.
    public static SceneObject Column(string name, float spacing, params IEnumerable<SceneObject> content) =>
        new SceneObject(name)
        {
            new RoundedImage { Radius = Radius, Shadow = Looks.Elevation("1") },
            new VerticalGroup { Padding = new(Padding), Spacing = spacing, ForceExpand = (true, false) },
        }.With(content);
}
