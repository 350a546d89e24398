/*
 * Fills a scroll view with 10,000 separate row objects, each placed by calculation and not by a
 * layout group. Build gives the same content node to the scroll view and to the object that holds
 * the rows.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Creates 10,000 rows on request.</summary>
public static class RowsScene
{
    private const int Rows = 10_000;
    private const float RowHeight = 62;

    public static SceneObject Build()
    {
        // The height is 10,000 * 62 + 20 = 620,020 and has to agree with the positions set in Row.
        var content = new RectNode
        {
            AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1),
            SizeDelta = new(0, Rows * RowHeight + 20),
        };
        return new("Rows")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Scroll")
            {
                RectNode.Fill(), new Mask(), new ScrollView { Content = content },
                new SceneObject("Content") { content }.With(Enumerable.Range(0, Rows).Select(Row)),
            },
        };
    }

    private static SceneObject Row(int number) => new($"Row {number}")
    {
        new RectNode
        {
            // Row 2 starts 10 + 2 * 62 = 134 below the top. It is 54 high, which leaves a gap of
            // 8, and 20 is free on each side.
            AnchorMin = new(0, 1), AnchorMax = new(1, 1), Pivot = new(0.5f, 1),
            Position = new(0, -10 - number * RowHeight),
            SizeDelta = new(-40, RowHeight - 8),
        },
        new RoundedImage { Radius = 16, Shadow = Theme.Elevation("1") },
        Icon(number % 3 == 0 ? "songs" : "ukulele", 14, 15, 24, "action-primary"),
        Text($"Row {number + 1}", "Title 2", 52, 16),
    };
}
