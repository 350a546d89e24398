namespace Gallery;

/// <summary>Nested groups that fit their content, and tags that wrap with the width of the window.</summary>
public static class LayoutScene
{
    public static SceneObject Build() => new("Layout")
    {
        new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
        new SceneObject("Column")
        {
            new RectNode { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1) },
            new VerticalGroup { Padding = new(20), Spacing = 12, ForceExpand = (true, false) },
            new SizeToContent { Vertical = Fit.Preferred },
            Card("A title",
                "The card is as high as its text. When the window gets narrower, the text takes more lines, and " +
                "everything below moves down."),
            Card("Two columns share the room", "Short."),
            new SceneObject("Row")
            {
                new HorizontalGroup { Spacing = 12, ForceExpand = (true, true) }, Card("Left", "One line."),
                Card("Right", "A text that needs two lines or more."),
            },
            new SceneObject("Grid") { new GridGroup { CellSize = new(64, 36), Spacing = new(8) } }
                .With(Enumerable.Range(1, 11).Select(i => new SceneObject($"{i}")
                {
                    new RoundedImage { Colour = Theme.Colour("blue/100"), Radius = CornerRadius.Capsule },
                    Label($"{i}", HorizontalAlignment.Center),
                })),
            Card("Below the grid", "The grid takes as many rows as it needs."),
        },
    };

    private static SceneObject Card(string title, string text) => new(title)
    {
        new RoundedImage { Radius = 20, Shadow = Theme.Elevation("1") },
        new VerticalGroup { Padding = new(16), Spacing = 4, ForceExpand = (true, false) },
        new SceneObject("Title")
        {
            new TextLabel { Text = title, Style = Theme.Text("Title 1"), Colour = Theme.Colour("text-primary") },
        },
        new SceneObject("Text")
        {
            new TextLabel { Text = text, Style = Theme.Text("Body 2"), Colour = Theme.Colour("text-secondary") },
        },
    };

    private static SceneObject Label(string text, HorizontalAlignment align) => new("Label")
    {
        RectNode.Fill(),
        new TextLabel
        {
            Text = text, Style = Theme.Text("Title 3") with { Align = align }, VerticalAlign = VerticalAlignment.Middle,
            Colour = Theme.Colour("text-primary"),
        },
    };
}
