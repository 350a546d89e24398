namespace Tirro.Browser;

/// <summary>Shows the items of a page on a wide screen: some side by side, others across all columns. Each render makes
/// the cards anew.</summary>
public sealed class ContentColumnBrowserRenderer : CardListRenderer
{
    public int Columns { get; set; } = 3;

    /// <summary>Between rows.</summary>
    public float SpacingY { get; init; }

    /// <summary>On each side of a card.</summary>
    public float SpacingX { get; init; }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        base.Render(item, context);
        Clear();
        var (at, column, rowHeight, delay, common) = (Padding.Top, 0, 0f, 0f, item["template"]);
        foreach (var entry in item[JsonContentString].Items)
            try
            {
                var node = WithTemplate(entry, common);
                if (TemplateFor(node) is not { } template)
                    continue;
                if (column > 0 && !template.IsColumnItem)
                    EndRow();
                DisplayItem place = new(node, template) { At = at, Column = column };
                if (context.Animated)
                    place.Appears = NextToAppear(place, ref delay);
                rowHeight = Math.Max(rowHeight, Put(place) + SpacingY);
                Add(place);
                column++;
                if (!template.IsColumnItem || column == Columns)
                    EndRow();
            }
            catch (Exception error)
            {
                Log.Error($"Error while rendering {entry.AsText}: {error}");
            }

        EndRow();
        // The margin above the first row is counted at the end once more.
        Content.Rect.Height = at + Padding.Both(1);
        ViewDidScroll();

        void EndRow() => (at, column, rowHeight) = (at + rowHeight, 0, 0);
    }

    /// <summary>Returns the card's height.</summary>
    private float Put(DisplayItem item)
    {
        var height = item.Template.StaticHeight;
        (item.BeginsAt, item.EndsAt) = (item.At, item.At + height);
        if (CanWait(item.Template))
            return height;
        height = (item.Instance = Make(item)).Rect.Height;
        item.EndsAt = item.At + height;
        return height;
    }

    private protected override void Stand(DisplayItem item, SceneObject card)
    {
        var (rect, width) = (card.Rect, item.Template.IsColumnItem ? 1 : Columns);
        var (from, to, height) =
            ((float)item.Column / Columns, (float)(item.Column + width) / Columns, rect.Height);
        (rect.AnchorMin, rect.AnchorMax) = (new(from, 1), new(to, 1));
        rect.SetOffsets(
            new(Edge(from) + SpacingX, -item.At - height), new(Edge(to) - SpacingX, -item.At));

        float Edge(float part) => Padding.Left + Aside - (Padding.Both(0) + 2 * Aside) * part;
    }
}
