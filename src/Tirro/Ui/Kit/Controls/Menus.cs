namespace Tirro.UI;

/// <summary>What can be done with something, one action below the other.</summary>
internal static class Menus
{
    private const float RowHeight = 56;

    public static SceneObject Card(string name, params IEnumerable<SceneObject> actions)
    {
        var card = Cards.Column(name, 0, actions);
        card.Get<VerticalGroup>()?.Padding = new(0, 4);
        return card;
    }

    /// <summary>With an arrow if it leads on to further choices. One without an action only tells how things
    /// are.</summary>
    public static SceneObject Action(string icon, string text, Action? clicked, bool leadsOn = false)
    {
        var label = Parts.Label(
            text, "Title 2", clicked is null ? "text-secondary" : null, vertical: VerticalAlignment.Middle);
        (label.Weight, label.Shows, label.WithTags) = (FontWeight.Medium, TextOverflow.Ellipsis, false);
        SceneObject action = new(text)
        {
            new LayoutElement { Preferred = new(-1, RowHeight) },
            Parts.Icon(icon, Place.Left(21, 25, 25), "text-secondary"),
            new SceneObject("Text") { Place.Inside(62, 0, 40, 0), label },
        };
        if (clicked is not null)
            action.With(new Touchable()).With(new Button { Clicked = { clicked } })
                .With(new FocusRing { Radius = 12 }).With(new HoverShade { Radius = 12 });
        return leadsOn ? action.With(Parts.Icon("forward", Place.Right(20, 16, 16), "grey/400")) : action;
    }
}
