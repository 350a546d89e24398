using Tirro.UI;

namespace Tirro.Browser;

/// <summary>What cards have in common: white ground that can be tapped, with a body that is drawn anew for each
/// item.</summary>
internal static class CardBackground
{
    public static SceneObject Build(
        string name, RectNode place, float radius, ContentItemRenderer card, Action clicked, SceneObject body) =>
        new(name)
    {
        place, new Group(), card, new RoundedImage { Radius = radius, Shadow = Theme.Elevation("1") },
        new Button { Clicked = { clicked } }, new FocusRing { Radius = radius }, new HoverShade { Radius = radius },
        body,
    };

    /// <summary>With other parts in place of the present ones.</summary>
    public static SceneObject Refill(this SceneObject body, params IEnumerable<SceneObject> parts)
    {
        body.DestroyChildren();
        return body.With(parts);
    }
}
