namespace Tirro.UI;

/// <summary>Builds menus of actions.</summary>
internal static class Menus
{
    private const float RowHeight = 56;

    /// <summary>The space above and below the actions.</summary>
    private const float VerticalPadding = 4;

    /// <summary>The number of visible rows. Half of a row at the end shows that the list scrolls.</summary>
    private const float MaxVisibleRows = 6.5f;

    /// <summary>Builds a card with actions, which scrolls if there are many.</summary>
    public static SceneObject Card(string name, params IEnumerable<SceneObject> actions)
    {
        SceneObject[] all = [.. actions];
        if (all.Length > MaxVisibleRows)
            return BuildScrollView(name, all);
        var card = Cards.Column(name, 0, all);
        card.Get<VerticalGroup>()?.Padding = new(0, VerticalPadding);
        return card;
    }

    /// <summary>Builds an action, with an arrow if it leads to further choices. Without a handler it is only
    /// text.</summary>
    public static SceneObject Action(string icon, string text, Action? clicked, bool hasSubmenu = false)
    {
        var label = Parts.Label(
            text, "Title 2", clicked is null ? "text-secondary" : null, vertical: VerticalAlignment.Middle);
        label.Weight = FontWeight.Medium;
        label.OverflowMode = TextOverflow.Ellipsis;
        label.WithTags = false;
        SceneObject action = new(text)
        {
            new LayoutElement { Preferred = new(-1, RowHeight) },
            Parts.Icon(icon, Anchored.Left(21, 25, 25), "text-secondary"),
            new SceneObject("Text") { Anchored.Inside(62, 0, 40, 0), label },
        };
        if (clicked is not null)
        {
            action.With(new Touchable()).With(new Button { Clicked = { clicked } })
                .With(new FocusRing { Radius = 12, Distance = -4 }).With(new HoverShade { Radius = 12 });
        }

        return hasSubmenu ? action.With(Parts.Icon("forward", Anchored.Right(20, 16, 16), "grey/400")) : action;
    }

    private static SceneObject BuildScrollView(string name, IEnumerable<SceneObject> actions)
    {
        var rows = Anchored.Top(0, margin: VerticalPadding);
        var card = Cards.Card(name, RectNode.Fill());
        card.Add(new LayoutElement { Preferred = new(-1, MaxVisibleRows * RowHeight + VerticalPadding) });
        return card.With(new SceneObject("Window")
        {
            // Wider than the card, so that the focus ring isn't cut off.
            Anchored.Inside(-VerticalPadding, 0, -VerticalPadding, 0), new Mask { Radius = Cards.Radius },
            new ScrollView { Content = rows },
            new SceneObject("Rows")
            {
                rows, new SizeToContent { Vertical = Fit.Preferred },
                new VerticalGroup { Padding = new(0, VerticalPadding), ForceExpand = (true, false) },
            }.With(actions),
        });
    }
}
