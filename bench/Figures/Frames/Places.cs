namespace Figures;

/// <summary>Rectangles without a picture, so that a frame costs only what their places do.</summary>
internal static class Places
{
    private const int Rows = 30;

    public static SceneObject Build() => Grid(() => new RectNode { SizeDelta = new(10) });

    /// <summary>Rows in a column; every size follows from the content.</summary>
    public static SceneObject BuildGroups()
    {
        var column = Grid(() => new LayoutElement { Preferred = new(10) });
        column.Add(new VerticalGroup { Spacing = 2 });
        foreach (var row in column.Children)
            row.Add(new HorizontalGroup { Spacing = 2 });
        return new("Page") { new Canvas(), column };
    }

    /// <summary>Moves all of them, and asks where they are now.</summary>
    public static void Move(Stage stage)
    {
        foreach (var row in stage.Scenes.Active.Roots[0].Children)
        {
            foreach (var place in row.Children)
            {
                place.Rect.Position += Vector2.One;
                _ = place.Rect.ToWorld;
            }
        }
    }

    /// <summary>Each row gets one child of another size.</summary>
    public static void Grow(Stage stage)
    {
        var size = new Vector2(10 + stage.Clock.Frame % 5);
        foreach (var row in stage.Scenes.Active.Roots[0].Children[0].Children)
            row.Children[0].Get<LayoutElement>()!.Preferred = size;
    }

    /// <summary>A long page of cards that are as high as their texts.</summary>
    public static SceneObject BuildCards()
    {
        SceneObject column = new("Column")
        {
            new RectNode { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1) },
            new VerticalGroup { Spacing = 8, ForceExpand = (true, false) },
            new SizeToContent { Vertical = Fit.Preferred },
        };
        for (var i = 0; i < 300; i++)
        {
            column.Add(new SceneObject("Card")
            {
                new VerticalGroup { Padding = new(16), ForceExpand = (true, false) },
                new SceneObject("Title") { new TextLabel { Text = $"Card {i}" } },
                new SceneObject("Text")
                {
                    new TextLabel { Text = "Some words that need more than one line, or so it was meant to be." },
                },
            });
        }

        return new("Page") { new Canvas(), column };
    }

    /// <summary>The first card counts on; some of its numbers are wider, none higher.</summary>
    public static void Count(Stage stage) =>
        stage.Scenes.Find<TextLabel>()!.Text = $"Card {stage.Clock.Frame}";

    private static SceneObject Grid(Func<Component> make)
    {
        SceneObject page = new("Places") { RectNode.Fill() };
        for (var y = 0; y < Rows; y++)
        {
            SceneObject row = new("Row") { RectNode.Fill() };
            for (var x = 0; x < Rows; x++)
                row.Add(new SceneObject("Place") { make() });
            page.Add(row);
        }

        return page;
    }
}
