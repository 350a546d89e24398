/*
 * Arranges cards in rows from top to bottom. Render empties the list, then keeps the top of the
 * current row, the next free column and the height of the tallest card so far, while EndRow moves
 * on to the next row. Place makes a card at once, or leaves a constructor for later where its
 * height is known and the list virtualizes. Stand turns column and width into anchors and offsets.
 */
namespace Tirro.Browser;

/// Shows the items of a page on a wide screen: some side by side, others across all columns. Each render makes the
/// cards anew.
public sealed class ContentColumnBrowserRenderer : CardListRenderer
{
    /// <summary>
    /// Must be at least 1, as Stand divides by it.
    /// </summary>
    public int Columns { get; set; } = 3;

    /// Between rows.
    public float SpacingY { get; init; }

    /// On each side of a card.
    public float SpacingX { get; init; }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        Clear();
        var (at, column, rowHeight, delay) = (Padding.Top, 0, 0f, 0f);
        foreach (var entry in item[JsonContentString].Items)
            try
            {
                var node = WithTemplate(entry, item["template"]);
                if (TemplateFor(node) is not { } template)
                    continue;
                // A card across all columns can't share a row, so a row that has been begun ends
                // before it.
                if (column > 0 && !template.IsColumnItem)
                    EndRow();
                // The tallest card sets the row: heights of 100, 120 and 90 with a spacing of 10
                // put the next row 130 further down.
                rowHeight = Math.Max(rowHeight, Place(node, template, at, column, delay, context) + SpacingY);
                column++;
                if (!template.IsColumnItem || column == Columns)
                    EndRow();
                if (node.Has("id"))
                    delay = Math.Min(delay + AnimationStagger, AnimationMaxDelay);
            }
            catch (Exception error)
            {
                Log.Error($"Error while rendering {entry.AsText}: {error}");
            }

        // Counts a last row that isn't full. After a finished row it adds nothing.
        EndRow();
        // The margin above the first row is counted at the end once more.
        Content.Rect.Height = at + Padding.Both(1);
        ViewDidScroll();

        void EndRow() => (at, column, rowHeight) = (at + rowHeight, 0, 0);
    }

    /// Returns the card's height.
    private float Place(
        JsonNode node, ContentItemTemplate template, float at, int column, float delay,
        IContentRenderingContext context)
    {
        var id = node.Has("id") ? node["id"].AsText : null;
        var animated = context.Animated && id is not null;
        var begin = Stage.Running.Clock.UnscaledTime + delay;
        if (template.StaticHeight <= 0 || VirtualizeScrollRect is null)
        {
            var card = Make();
            // Has no constructor, so DisplayItem.Release keeps this card even while it is hidden.
            Add(new(at, at + card.Rect.Height) { Id = id, Instance = card });
            return card.Rect.Height;
        }

        Add(new(at, at + template.StaticHeight) { Id = id, Constructor = Make });
        return template.StaticHeight;

        // Uses the place that Place was given, so a card made later still stands in its own row.
        SceneObject Make()
        {
            var card = template.Template.Make(Content);
            Stand(card.Rect, at, column, template.IsColumnItem ? 1 : Columns);
            if (node.Has("height"))
                card.Rect.Height = node["height"].AsFloat;
            card.Render(node, context);
            Stage.Running.Layout.Now(card.Object);
            // Rendering may have changed the height, so the card is stood once more.
            Stand(card.Rect, at, column, template.IsColumnItem ? 1 : Columns);
            if (animated && IsVisible(at, at + card.Rect.Height))
                Appear(card.Object, (float)Math.Max(0, begin - Stage.Running.Clock.UnscaledTime));
            return card.Object;
        }
    }

    private void Stand(RectNode rect, float at, int column, int width)
    {
        // Column 1 of 3 with a width of 1 reaches from a third to two thirds of the list.
        var (from, to, height) = ((float)column / Columns, (float)(column + width) / Columns, rect.Height);
        (rect.AnchorMin, rect.AnchorMax) = (new(from, 1), new(to, 1));
        // Edge spreads the side margins evenly over the columns: with 30 on each side and three
        // columns it gives 30, 10, -10 and -30, so all columns are equally wide.
        rect.SetOffsets(
            new(Edge(from) + SpacingX, -at - height), new(Edge(to) - SpacingX, -at));

        float Edge(float part) => Padding.Left - Padding.Both(0) * part;
    }
}
