/*
 * Builds pages for layout and changes them by one frame at each call. The builders and the changes
 * belong in pairs: Build with Move, BuildGroups with ResizeOneChildPerRow, BuildCards with
 * ChangeFirstTitle. Each change finds its objects by their place in the tree, so a builder's
 * nesting cannot change without its partner.
 */
namespace Figures;

/// <summary>Rectangles without graphics, to measure only the layout.</summary>
internal static class RectLayouts
{
    private const int Rows = 30;

    public static SceneObject Build() => Grid(() => new RectNode { SizeDelta = new(10) });

    /// <summary>Rows in a column, sized by their content.</summary>
    public static SceneObject BuildGroups()
    {
        var column = Grid(() => new LayoutElement { Preferred = new(10) });
        column.Add(new VerticalGroup { Spacing = 2 });
        foreach (var row in column.Children)
            row.Add(new HorizontalGroup { Spacing = 2 });
        // Here the column lies one level deeper than the grid from Build, hence the extra
        // Children[0] in ResizeOneChildPerRow.
        return new("Page") { new Canvas(), column };
    }

    /// <summary>Moves all rectangles, and calculates their world positions.</summary>
    public static void Move(Stage stage)
    {
        foreach (var row in stage.Scenes.Active.Roots[0].Children)
        {
            foreach (var place in row.Children)
            {
                place.Rect.Position += Vector2.One;
                // Read only to have the position calculated; the result itself is not needed.
                _ = place.Rect.ToWorld;
            }
        }
    }

    /// <summary>Resizes one child of each row.</summary>
    public static void ResizeOneChildPerRow(Stage stage)
    {
        // Runs through 10, 11, 12, 13 and 14, so the size differs from that of the frame before
        // and the layout cannot be kept.
        var size = new Vector2(10 + stage.Clock.FrameCount % 5);
        foreach (var row in stage.Scenes.Active.Roots[0].Children[0].Children)
            row.Children[0].Get<LayoutElement>()!.Preferred = size;
    }

    /// <summary>A long page of cards, sized by their texts.</summary>
    public static SceneObject BuildCards()
    {
        // The anchors span the page's width at its upper edge, where the pivot lies too, so the
        // column takes its width from the page and grows downwards with its cards.
        SceneObject column = new("Column")
        {
            new RectNode { AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1) },
            new VerticalGroup { Spacing = 8, ForceExpand = (true, false) },
            new SizeToContent { Vertical = Fit.Preferred },
        };
        for (var i = 0; i < 300; i++)
        {
            // The title comes before the text, because ChangeFirstTitle takes the first label that
            // it finds.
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

    /// <summary>Changes the first card's title, which may change its width, but not its height.</summary>
    public static void ChangeFirstTitle(Stage stage) =>
        stage.Scenes.Find<TextLabel>()!.Text = $"Card {stage.Clock.FrameCount}";

    /// <summary>
    /// Calls make for each of the 30 × 30 = 900 places, so each gets a component of its own.
    /// </summary>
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
