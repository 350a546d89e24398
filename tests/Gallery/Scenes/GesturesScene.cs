using static Gallery.Parts;

namespace Gallery;

/// <summary>A card that follows the pointer and shows the recognised gesture, and horizontal strips in a scrolling
/// page.</summary>
public static class GesturesScene
{
    public static SceneObject Build()
    {
        RectNode content = new() { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1) };
        return new("Gestures")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Page")
            {
                RectNode.Fill(), new Mask(), new ScrollView { Content = content },
                new SceneObject("Content")
                {
                    content, new VerticalGroup { Padding = new(20), Spacing = 16, ForceExpand = (true, false) },
                    new SizeToContent { Vertical = Fit.Preferred }, Area(),
                }.With(Enumerable.Range(1, 8).Select(Strip)),
            },
        };
    }

    private static SceneObject Area()
    {
        TextLabel told = new()
        {
            Text = "Drag, swipe or tap here.", Style = Theme.Text("Title 2"), Colour = Theme.Colour("text-primary"),
            Align = HorizontalAlignment.Center, VerticalAlign = VerticalAlignment.Middle,
        };
        RectNode card = new() { SizeDelta = new(220, 120) };
        return new("Area")
        {
            new LayoutElement { Preferred = new(-1, 260) },
            new RoundedImage { Radius = 20, Colour = Theme.Colour("blue/100") },
            new GestureArea
            {
                Panned = { pan => Follow(card, pan) }, Swiped = { (edge, _) => told.Text = $"Swiped: {edge}" },
                SwipeFailed = { pan => told.Text = $"Moved by {pan.Distance.X:0}, {pan.Distance.Y:0}" },
                EdgeSwiped = { (edge, _) => told.Text = $"From the edge: {edge}" },
                Tapped = { () => told.Text = "Tapped" },
            },
            new SceneObject("Card")
            {
                card, new RoundedImage { Radius = 16, Shadow = Theme.Elevation("2") },
                new SceneObject("Told") { RectNode.Fill(12), told },
            },
        };
    }

    private static void Follow(RectNode card, GestureParameters pan)
    {
        card.WorldPosition += pan.Delta;
        if (pan.State == GestureState.End)
            card.TweenPosition(Vector2.Zero, 0.4f).Ease(Ease.OutBack);
    }

    private static SceneObject Strip(int number)
    {
        RectNode content = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
        return new($"Strip {number}")
        {
            new LayoutElement { Preferred = new(-1, 110) }, new Mask { Radius = 16 },
            new ScrollView { Content = content, Horizontal = true, Vertical = false },
            new SceneObject("Content")
            {
                content, new HorizontalGroup { Spacing = 10 }, new SizeToContent { Horizontal = Fit.Preferred },
            }.With(Enumerable.Range(1, 12).Select(i => Tile($"{number}.{i}", (number * 5 + i) % 24 / 24f))),
        };
    }

    private static SceneObject Tile(string name, float hue) => new(name)
    {
        new LayoutElement { Preferred = new(100, 110) }, new Button(),
        new RoundedImage { Radius = 16, Colour = Colour.FromHsv(hue, 0.25f, 1) },
        Text(name, "Title 1", 0, 42, null, 100, HorizontalAlignment.Center),
    };
}
