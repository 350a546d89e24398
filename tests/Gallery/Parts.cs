namespace Gallery;

/// Short ways to place things where a picture has them: from the upper left corner, in logical pixels.
public static class Parts
{
    private static readonly Vector2 TopLeft = new(0, 1);

    public static RectNode At(float x, float y, float width, float height) =>
        new() { Anchor = TopLeft, Pivot = TopLeft, Position = new(x, -y), SizeDelta = new(width, height) };

    public static SceneObject Text(
        string text, string style, float x, float y, string? colour = null, float width = 300,
        HorizontalAlignment align = HorizontalAlignment.Left) => new(text)
    {
        At(x, y, width, 80),
        new TextLabel
        {
            Text = text, Style = Looks.Text(style) with { Align = align },
            Colour = colour is null ? Looks.TextColour(style) : Looks.Colour(colour),
        },
    };

    public static SceneObject Icon(string icon, float x, float y, float size, string colour) => new(icon)
    {
        At(x, y, size, size), new Icon { Shape = Looks.Icon(icon), Colour = Looks.Colour(colour) },
    };

    public static SceneObject Button(string text, float y, Action clicked)
    {
        var look = new RoundedImage
        {
            Gradient = Looks.Gradient("action gradient"), Radius = Radii.Capsule, Shadow = Looks.Elevation("2"),
        };
        return new(text)
        {
            At(20, y, 372, 52), look,
            new Button
            {
                Clicked = { clicked },
                StateChanged =
                {
                    state => look.Rect.TweenScale(state == ControlState.Pressed ? 0.97f : 1, 0.1f),
                    state => look.Border = state == ControlState.Focused ? 2 : 0,
                },
            },
            Text(text, "Button 1", 0, 15, "text-on-action", 372, HorizontalAlignment.Center),
        };
    }

    /// The ornament: rings around a sound hole, each with its radius and its width as parts of the size.
    public static IEnumerable<SceneObject> Rosette(
        float x, float y, float size, float alpha, params IEnumerable<(float Radius, float Width)> rings) =>
        from ring in rings
        let radius = size * ring.Radius
        select new SceneObject("Rosette")
        {
            At(x - radius, y - radius, 2 * radius, 2 * radius),
            new Ring { Thickness = size * ring.Width, Colour = Colour.White.WithAlpha(alpha) },
        };

    /// In the lower right corner of a small picture of this height.
    public static IEnumerable<SceneObject> Arcs(float right, float bottom, float height, float alpha) =>
        Rosette(right, bottom, height, alpha, (1.83f, 0.057f), (1.48f, 0.144f), (1.06f, 0.057f), (0.71f, 0.144f));

    public static SceneObject With(this SceneObject target, params IEnumerable<SceneObject> children)
    {
        foreach (var child in children)
            target.Add(child);
        return target;
    }
}
