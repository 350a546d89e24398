namespace Tirro.UI;

/// <summary>Builds the headings of a page's sections.</summary>
internal static class Sections
{
    /// <summary>Builds a title, with a link to more if there is one.</summary>
    public static SceneObject Title(
        string text, string? linkText = null, Action? clicked = null, string style = "Heading 3")
    {
        SceneObject title = new(text)
        {
            new LayoutElement { Preferred = new(-1, 34) },
            Parts.Text(text, style, Anchored.Inside(2, 0, 0, 0), vertical: VerticalAlignment.Middle),
        };
        if (linkText is not null && clicked is not null)
            title.Add(Buttons.Link(linkText, clicked, Anchored.Right(2, 160, 34)));
        return title;
    }

    /// <summary>Builds an empty row, which doubles the gap between two sections.</summary>
    public static SceneObject Spacer() => new("Room") { new LayoutElement { Preferred = new(-1, 0) } };

    /// <summary>Builds a heading for a group of controls.</summary>
    public static SceneObject Heading(string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, 36) },
        Parts.Line(text, "Title 2", Anchored.Inside(0, 0, 0, 4), vertical: VerticalAlignment.Bottom),
    };

    /// <summary>Builds a caption in small capitals, above a card.</summary>
    public static SceneObject Caption(string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, 26) },
        Parts.Text(text, "Overline", Anchored.Inside(4, 0, 0, 1), vertical: VerticalAlignment.Bottom),
    };
}
