using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The white, clickable background of a card, around a body that is built again for each item.</summary>
internal static class CardBackground
{
    public static SceneObject Build(
        string name, RectNode rect, float radius, ContentItemRenderer card, Action clicked, SceneObject? body = null) =>
        Build(name, rect, radius, clicked, body ?? card.Body).With(new Group()).With(card);

    /// <summary>Builds the background for a card whose renderer belongs to another object.</summary>
    public static SceneObject Build(string name, RectNode rect, float radius, Action clicked, SceneObject body) =>
        new(name)
    {
        rect, new RoundedImage { Radius = radius, Shadow = Theme.Elevation("1") },
        new Button { Clicked = { clicked } }, new FocusRing { Radius = radius }, new HoverShade { Radius = radius },
        body,
    };
}
