namespace Tirro.Shell;

/// <summary>Shows the items of a page in columns on a wide screen, some cards across all of them. Each render makes the
/// cards again.</summary>
public sealed class ContentColumnBrowserRenderer : CardListRenderer
{
    /// <summary>The part of the width that the left side takes, if cards belong to a side. The left side has the more
    /// important cards.</summary>
    private const float LeftShare = 0.537f;

    /// <summary>The JSON key of the section to which an item belongs. A section is a heading with a short list below
    /// it, and stands beside the next section.</summary>
    private const string SectionKey = "section";

    private const float SectionGap = 32;

    /// <summary>The number of columns for cards that fill their row.</summary>
    private int _evenColumns;

    public int Columns { get; set; } = 3;

    /// <summary>The JSON key that makes a row of cards show only as many as fit, without a part of the next
    /// one.</summary>
    internal const string EndsWithPageKey = "ends_with_page";

    /// <summary>Whether there is room for higher cards, farther apart.</summary>
    public bool IsPageWide { get; set; }

    /// <summary>The gap between columns, and between rows.</summary>
    public Vector2 Spacing { get; init; }

    /// <summary>The gap between columns, and between rows, on a wide page.</summary>
    public Vector2 WideSpacing { get; init; }

    private Vector2 Gap => IsPageWide ? WideSpacing : Spacing;

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        base.Render(item, context);
        var previousIds = DisplayItems.Select(static displayed => displayed.Id).ToHashSet();
        Clear();
        var y = Padding.Top;
        var delay = 0f;
        var common = item["template"];
        List<List<DisplayItem>> groups = [];
        foreach (var entry in item[JsonContentString].Items)
        {
            var node = MergeCommonValues(entry, common);
            if (FindTemplate(node) is not { } template)
                continue;
            var isInSection = node.Has(SectionKey);
            DisplayItem displayItem = new(isInSection ? node.With(EndsWithPageKey, true) : node, template)
            {
                GapToNeighbour = isInSection ? SectionGap : null,
            };
            // Cards that were there before don't fade in again.
            if (context.Animated && (displayItem.Id is not { } id || !previousIds.Contains(id)))
                displayItem.AppearTime = NextAppearTime(displayItem, ref delay);
            if (groups is not [.., [var latest, ..]] || IsFullWidth(displayItem) || IsFullWidth(latest)
                || IsInSection(displayItem) != IsInSection(latest))
            {
                groups.Add([]);
            }

            groups[^1].Add(displayItem);
        }

        _evenColumns = CountEvenColumns([.. groups.Where(AllFillRows).Select(static cards => cards.Count)]);
        foreach (var cards in groups)
            y = IsInSection(cards[0]) ? PlaceSections(cards, y) : PlaceColumns(cards, y);
        // "y" has the upper margin already. Adding it once more leaves extra space below the last row.
        Content.Rect.Height = y + Padding.Total(1);
        ViewDidScroll();
    }

    private static bool IsInSection(DisplayItem card) => card.GapToNeighbour is not null;

    /// <summary>Whether the card takes the whole width.</summary>
    private static bool IsFullWidth(DisplayItem card) =>
        !IsInSection(card) && !card.Template.IsColumnItem && card.Template.Side == CardSide.Any;

    private static bool AllFillRows(List<DisplayItem> cards) => cards.TrueForAll(
        static card => card.Template.FillsRow && card.Template.Side == CardSide.Any && !IsInSection(card));

    /// <summary>Lays out sections, as evenly spread over the rows as possible. Returns where the next card
    /// begins.</summary>
    private float PlaceSections(List<DisplayItem> cards, float y)
    {
        var sections = cards.GroupBy(static card => card.Item[SectionKey].AsText).ToArray();
        var rows = (sections.Length + Columns - 1) / Columns;
        var first = 0;
        for (var row = 0; row < rows; row++)
        {
            var remainingRows = rows - row;
            var count = (sections.Length - first + remainingRows - 1) / remainingRows;
            var rowTop = y;
            for (var column = 0; column < count; column++)
            {
                var sectionEnd = rowTop;
                foreach (var card in sections[first + column])
                    sectionEnd += PlaceItem(card, sectionEnd, (float)column / count, (column + 1f) / count);
                y = Math.Max(y, sectionEnd);
            }

            first += count;
        }

        AddInOrder([.. cards.OrderBy(static card => card.BeginsAt)]);
        return y;
    }

    /// <summary>Lays out cards that can stand beside one another. Returns where the next card begins.</summary>
    private float PlaceColumns(List<DisplayItem> cards, float y)
    {
        if (cards.Exists(static card => card.Template.Side != CardSide.Any))
            return PlaceSides(cards, y);
        var columns = IsFullWidth(cards[0]) ? 1 : AllFillRows(cards) ? _evenColumns : Columns;
        foreach (var row in cards.Chunk(columns))
            y = PlaceRow(row, y, columns);
        AddInOrder([.. cards]);
        return y;
    }

    /// <summary>The number of columns for cards that fill their row: one less than usual if that leaves no row half
    /// empty and adds none. It is the same for all groups on the page.</summary>
    private int CountEvenColumns(IReadOnlyList<int> groupSizes)
    {
        var fewer = Columns - 1;
        return fewer > 1 && groupSizes.Any(cards => RowsOf(cards, RowsOf(cards, Columns)) == fewer)
            && groupSizes.All(cards => RowsOf(cards, fewer) == RowsOf(cards, Columns)) ? fewer : Columns;

        static int RowsOf(int cards, int columns) => (cards + columns - 1) / columns;
    }

    private float PlaceRow(DisplayItem[] cards, float y, int columns)
    {
        var column = 0;
        var height = 0f;
        foreach (var card in cards)
        {
            if (PlaceItem(card, y, (float)column / columns, (column + 1f) / columns) is var cardHeight and > 0)
            {
                column++;
                height = Math.Max(height, cardHeight);
            }
        }

        foreach (var card in cards)
        {
            if (card.Template.FillsRow && card.EndsAt > y)
                Stretch([card], card, y + height - Gap.Y - card.EndsAt);
        }

        return y + height;
    }

    /// <summary>Stacks cards on two sides that end together: the cards of the shorter side grow to fill it.</summary>
    private float PlaceSides(List<DisplayItem> cards, float y)
    {
        var sides = new[] { (Cards: new List<DisplayItem>(), End: y), (Cards: [], End: y) };
        foreach (var card in cards)
        {
            var isLeft = card.Template.Side == CardSide.Left
                || card.Template.Side == CardSide.Any && sides[0].End <= sides[1].End;
            ref var side = ref sides[isLeft ? 0 : 1];
            side.End += PlaceItem(card, side.End, isLeft ? 0 : LeftShare, isLeft ? LeftShare : 1);
            side.Cards.Add(card);
        }

        var (shorter, end) = sides[0].End < sides[1].End ? (sides[0], sides[1].End) : (sides[1], sides[0].End);
        var missingHeight = end - shorter.End;
        var heights = shorter.Cards.Sum(static card => card.EndsAt - card.BeginsAt);
        foreach (var card in shorter.Cards)
            Stretch(shorter.Cards, card, missingHeight * (card.EndsAt - card.BeginsAt) / heights);
        AddInOrder([.. cards.OrderBy(static card => card.BeginsAt)]);
        return end;
    }

    /// <summary>Makes one card higher, and moves the cards after it down by as much.</summary>
    private void Stretch(List<DisplayItem> cards, DisplayItem stretched, float extraHeight)
    {
        stretched.Length = stretched.EndsAt - stretched.BeginsAt + extraHeight;
        stretched.EndsAt += extraHeight;
        foreach (var below in cards.SkipWhile(card => card != stretched).Skip(1))
        {
            below.Position += extraHeight;
            below.BeginsAt += extraHeight;
            below.EndsAt += extraHeight;
        }

        foreach (var card in cards)
        {
            if (card.Instance is { } made)
                PositionCard(card, made);
        }
    }

    private void AddInOrder(params IEnumerable<DisplayItem> cards)
    {
        foreach (var card in cards)
        {
            if (card.EndsAt > card.BeginsAt)
                Add(card);
        }
    }

    /// <summary>Positions a card between two fractions of the width. Returns its height and the gap below it, or 0 if
    /// it can't be shown.</summary>
    private float PlaceItem(DisplayItem item, float y, float from, float to)
    {
        try
        {
            item.Position = y;
            item.BeginsAt = y;
            item.From = from;
            item.To = to;
            item.Length = IsPageWide ? item.Template.WideHeight : 0;
            var height = item.Length > 0 ? item.Length : item.Template.StaticHeight;
            if (!CanBuildLater(item.Template))
            {
                item.Instance = BuildCard(item);
                height = item.Instance.Rect.Height;
            }

            item.EndsAt = y + height;
            return height + Gap.Y;
        }
        catch (Exception error)
        {
            Log.Error($"Error while rendering {item.Item.AsText}: {error}");
            return 0;
        }
    }

    private protected override void PositionCard(DisplayItem item, SceneObject card)
    {
        var rect = card.Rect;
        var height = item.Length > 0 ? item.Length : card.Rect.Height;
        rect.AnchorMin = new(item.From, 1);
        rect.AnchorMax = new(item.To, 1);
        var gap = item.GapToNeighbour ?? Gap.X;
        rect.SetOffsets(new(Edge(item.From), -item.Position - height), new(Edge(item.To) - gap, -item.Position));

        // Each card has its gap at its right, the last ones beyond the margin.
        float Edge(float fraction) => Padding.Left + SideMargin - (Padding.Total(0) + 2 * SideMargin - gap) * fraction;
    }
}
