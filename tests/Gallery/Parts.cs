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

    /// The ornament: rings around a sound hole, in the lower right or wherever its middle is put.
    public static IEnumerable<SceneObject> Rosette(float x, float y, float size) =>
        from ring in new[] { (1f, 0.012f), (0.86f, 0.035f), (0.68f, 0.05f), (0.52f, 0.02f) }
        select new SceneObject("Rosette")
        {
            At(x - size * ring.Item1, y - size * ring.Item1, 2 * size * ring.Item1, 2 * size * ring.Item1),
            new Ring { Thickness = size * ring.Item2 * 1.5f, Colour = Colour.White.WithAlpha(0.16f) },
        };

    public static SceneObject With(this SceneObject target, params IEnumerable<SceneObject> children)
    {
        foreach (var child in children)
            target.Add(child);
        return target;
    }
}
