namespace Tirro.UI;

/// <summary>Builds rows of settings and links, with an icon, a text and a value.</summary>
internal static class Rows
{
    public const float Height = 55;

    private const float TiledHeight = 69;
    private const float IconColumnWidth = 38;
    private const float TileColumnWidth = 58;
    private const float ChevronWidth = 22;
    private const float Gap = 12;
    private const string TileName = "Tile";

    /// <summary>Builds a card with rows, separated by lines.</summary>
    public static SceneObject Card(string name, params IReadOnlyList<SceneObject> rows)
    {
        var card = Cards.Column(name, 0, rows);
        card.Get<VerticalGroup>()?.Padding = new(Cards.Padding, 1.5f);
        foreach (var row in rows.Skip(1))
        {
            row.Add(new SceneObject("Line")
            {
                CreateLineRect(row.Find(TileName) is null ? IconColumnWidth : TileColumnWidth),
                new RoundedImage { Colour = Theme.Colour("border-default") },
            });
        }

        return card;
    }

    /// <summary>Builds a row that opens something. Callers can change the label <paramref name="value"/>
    /// later.</summary>
    public static SceneObject Link(string icon, string text, Action clicked, TextLabel? value = null)
    {
        var row = BuildRow(icon, text);
        row.Add(new Touchable());
        row.Add(new Button { Clicked = { clicked } });
        row.Add(new FocusRing { Radius = 8 });
        row.Add(new HoverShade { Radius = 12, Overhang = 8 });
        row.Add(Parts.Icon("forward", Anchored.Right(-1, 16, 16), "grey/400"));
        if (value is not null)
            AddValue(row, value, ChevronWidth);
        return row;
    }

    /// <summary>Builds a row with a coloured icon and two lines of text, which opens something.</summary>
    public static SceneObject LinkWithTile(
        string icon, string tileColour, string iconColour, string title, string description,
        Action clicked) => new(title)
    {
        new LayoutElement { Preferred = new(-1, TiledHeight) }, new Touchable(), new Button { Clicked = { clicked } },
        new FocusRing { Radius = 8 }, new HoverShade { Radius = 12, Overhang = 8 },
        new SceneObject(TileName)
        {
            Anchored.Left(0, 44, 44), new RoundedImage { Radius = 12, Colour = Theme.Colour(tileColour) },
            Parts.Icon(icon, Anchored.Middle(24, 24), iconColour),
        },
        Parts.Line(
            title, "Title 2",
            description.Length > 0
                ? Anchored.Inside(TileColumnWidth, 13, 24, 33) : Anchored.Inside(TileColumnWidth, 23, 24, 23)),
        Parts.Line(description, "Caption 1", Anchored.Inside(TileColumnWidth, 36, 24, 13)),
        Parts.Icon("forward", Anchored.Right(-1, 16, 16), "grey/400"),
    };

    /// <summary>Builds a row without an action.</summary>
    public static SceneObject ReadOnly(string icon, string text, TextLabel value)
    {
        var row = BuildRow(icon, text);
        AddValue(row, value, rightMargin: 0);
        return row;
    }

    /// <summary>Builds the label for the value of a row.</summary>
    public static TextLabel Value(string text = "") =>
        Parts.Label(text, "Caption 1", "text-tertiary", HorizontalAlignment.Right, VerticalAlignment.Middle);

    public static SceneObject Switch(string icon, string text, Func<bool>? isOn, Action<bool> changed)
    {
        var toggle = Switches.Build(isOn, changed, Anchored.Right(0, Switches.Width, Switches.Height));
        var row = BuildRow(icon, text);
        row.Add(new Touchable());
        row.Add(new ClickForwarder { Button = toggle.GetOrAdd<Button>() });
        return row.With(toggle);
    }

    private static SceneObject BuildRow(string icon, string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, Height) },
        Parts.Icon(icon, Anchored.Left(0, 24, 24), "text-secondary"),
        Parts.Text(
            text, "Title 3", Anchored.Inside(IconColumnWidth, 0, 0, 0), "text-primary",
            vertical: VerticalAlignment.Middle),
    };

    /// <summary>Adds a value, which has all the width that the text of the row leaves.</summary>
    private static void AddValue(SceneObject row, TextLabel value, float rightMargin)
    {
        var textWidth = row.GetBelow<TextLabel>()?.PreferredWidth ?? 0;
        row.Add(new SceneObject("Value")
        {
            Anchored.Inside(IconColumnWidth + textWidth + Gap, 0, rightMargin, 0), value,
        });
    }

    /// <summary>The line between two rows, which begins below the text.</summary>
    private static RectNode CreateLineRect(float left)
    {
        var line = Anchored.Top(1);
        line.SetOffsets(new(left, -0.5f), new(0, 0.5f));
        return line;
    }
}
