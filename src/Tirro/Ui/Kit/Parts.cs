namespace Tirro.UI;

/// <summary>Builds texts, icons and ornaments in the application's style.</summary>
internal static class Parts
{
    /// <summary>Builds a label in a style of the application. Without a colour, it has that of the style.</summary>
    public static TextLabel Label(
        string text, string style, string? colour = null, HorizontalAlignment align = HorizontalAlignment.Left,
        VerticalAlignment vertical = VerticalAlignment.Top) => new()
        {
            Text = text, Style = Theme.Text(style) with { Align = align }, VerticalAlign = vertical,
            Colour = colour is null ? Theme.TextColour(style) : Theme.Colour(colour),
        };

    public static SceneObject Text(
        string text, string style, RectNode rect, string? colour = null,
        HorizontalAlignment align = HorizontalAlignment.Left,
        VerticalAlignment vertical = VerticalAlignment.Top) => new(text)
    {
        rect, Label(text, style, colour, align, vertical),
    };

    /// <summary>Builds a single line of plain text, which ends with an ellipsis if it is too long.</summary>
    public static SceneObject Line(
        string text, string style, RectNode rect, HorizontalAlignment align = HorizontalAlignment.Left,
        VerticalAlignment vertical = VerticalAlignment.Middle, string? colour = null)
    {
        var label = Label(text, style, colour, align, vertical);
        label.OverflowMode = TextOverflow.Ellipsis;
        label.Wrap = false;
        label.WithTags = false;
        return new(text) { rect, label };
    }

    public static SceneObject Icon(string icon, RectNode rect, string colour) => new(icon)
    {
        rect, new Icon { Shape = Theme.Icon(icon), Colour = Theme.Colour(colour) },
    };

    /// <summary>Builds the ornament of concentric rings. Radii and widths are relative to <paramref
    /// name="size"/>.</summary>
    public static IEnumerable<SceneObject> Rosette(
        float x, float y, float size, float alpha, params IEnumerable<(float Radius, float Width)> rings) =>
        from ring in rings
        let radius = size * ring.Radius
        select new SceneObject("Rosette")
        {
            Anchored.TopLeft(x - radius, y - radius, 2 * radius, 2 * radius),
            new Ring { Thickness = size * ring.Width, Colour = Colour.White.WithAlpha(alpha) },
        };

    /// <summary>Builds rings that spread like waves, thick and thin in turn.</summary>
    /// <param name="step">The distance from one thick ring to the next.</param>
    /// <param name="first">The radius of the first ring, in steps.</param>
    public static IEnumerable<SceneObject> Waves(float step, float first, int count, float alpha) =>
        Rosette(0, 0, step, alpha, Enumerable.Range(0, count).SelectMany(
            wave => new[] { (first + wave, 0.18f), (first + wave + 0.45f, 0.07f) }));

    /// <summary>Builds arcs around the lower right corner of a small picture.</summary>
    public static IEnumerable<SceneObject> Arcs(float right, float bottom, float height, float alpha) =>
        Rosette(right, bottom, height, alpha, (1.83f, 0.057f), (1.48f, 0.144f), (1.06f, 0.057f), (0.71f, 0.144f));

    /// <summary>Adds a component, and returns the object.</summary>
    public static SceneObject With(this SceneObject target, Component component)
    {
        target.Add(component);
        return target;
    }

    /// <summary>Adds children, and returns the object.</summary>
    public static SceneObject With(this SceneObject target, params IEnumerable<SceneObject> children)
    {
        foreach (var child in children)
            target.Add(child);
        return target;
    }

    /// <summary>Destroys all children, adds others, and returns the object.</summary>
    public static SceneObject ReplaceChildren(this SceneObject target, params IEnumerable<SceneObject> children)
    {
        target.DestroyChildren();
        return target.With(children);
    }
}
