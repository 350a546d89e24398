/*
 * Lists every text style of the theme on one page, each name written in its own style.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Every text style of the theme, with its name.</summary>
public static class TypeScene
{
    public static SceneObject Build()
    {
        SceneObject page = new("Type") { new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") } };
        var y = 12f;
        foreach (var name in Theme.TextStyles)
        {
            page.Add(Text(name, name, 20, y, "text-primary", 372));
            // Rows follow the line height of their style, with a gap of 4.
            y += Theme.Text(name).LineHeight + 4;
        }

        return page;
    }
}
