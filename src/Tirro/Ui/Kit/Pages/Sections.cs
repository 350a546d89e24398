namespace Tirro.UI;

/// <summary>What stands above a part of a page.</summary>
internal static class Sections
{
    /// <summary>With a way to see more of it, if there is more.</summary>
    public static SceneObject Title(
        string text, string? more = null, Action? clicked = null, string style = "Heading 3")
    {
        SceneObject title = new(text)
        {
            new LayoutElement { Preferred = new(-1, 34) },
            Parts.Text(text, style, Anchored.Inside(2, 0, 0, 0), vertical: VerticalAlignment.Middle),
        };
        if (more is not null && clicked is not null)
            title.Add(Buttons.Link(more, clicked, Anchored.Right(2, 160, 34)));
        return title;
    }

    /// <summary>Twice the usual room between what belongs together and what comes next.</summary>
    public static SceneObject Spacer() => new("Room") { new LayoutElement { Preferred = new(-1, 0) } };

    /// <summary>Above a few controls that belong together.</summary>
    public static SceneObject Heading(string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, 36) },
        Parts.Line(text, "Title 2", Anchored.Inside(0, 0, 0, 4), vertical: VerticalAlignment.Bottom),
    };

    /// <summary>Small capitals above a card.</summary>
    public static SceneObject Caption(string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, 26) },
        Parts.Text(text, "Overline", Anchored.Inside(4, 0, 0, 1), vertical: VerticalAlignment.Bottom),
    };
}
