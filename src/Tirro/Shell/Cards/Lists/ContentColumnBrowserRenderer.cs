namespace Tirro.Browser;

/// <summary>Shows the items of a page on a wide screen: some side by side, others across all columns. Each render makes
/// the cards anew.</summary>
public sealed class ContentColumnBrowserRenderer : CardListRenderer
{
    /// <summary>Of the width, where cards have a side. What is more important stands there.</summary>
    private const float LeftShare = 0.537f;

    /// <summary>What the items of a section have in common: a heading, and a short list. Sections that follow each
    /// other stand side by side.</summary>
    private const string SectionKey = "section";

    private const float SectionGap = 32;

    /// <summary>For cards that fill their row.</summary>
    private int _evenColumns;

    public int Columns { get; set; } = 3;

    /// <summary>Tells a row of cards to show as many as there is room for, and no part of another.</summary>
    internal const string EndsWithPageKey = "ends_with_page";

    /// <summary>There is room for higher cards, farther apart.</summary>
    public bool IsPageWide { get; set; }

    /// <summary>Between two cards beside each other, and between rows.</summary>
    public Vector2 Spacing { get; init; }

    /// <summary>The same on a wide page.</summary>
    public Vector2 WideSpacing { get; init; }

    private Vector2 Gap => IsPageWide ? WideSpacing : Spacing;

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        base.Render(item, context);
        var before = Ids;
        Clear();
        var (at, delay, common) = (Padding.Top, 0f, item["template"]);
        List<List<DisplayItem>> groups = [];
        foreach (var entry in item[JsonContentString].Items)
        {
            var node = WithTemplate(entry, common);
            if (TemplateFor(node) is not { } template)
                continue;
            var isInSection = node.Has(SectionKey);
            DisplayItem place = new(isInSection ? node.With(EndsWithPageKey, true) : node, template)
            {
                GapBeside = isInSection ? SectionGap : null,
            };
            // Who comes back finds the page as it was.
            if (context.Animated && (place.Id is not { } id || !before.Contains(id)))
                place.AppearTime = NextAppearTime(place, ref delay);
            if (groups is not [.., [var latest, ..]] || IsAlone(place) || IsAlone(latest)
                || IsInSection(place) != IsInSection(latest))
            {
                groups.Add([]);
            }

            groups[^1].Add(place);
        }

        _evenColumns = EvenColumns([.. groups.Where(FillRows).Select(static cards => cards.Count)]);
        foreach (var cards in groups)
            at = IsInSection(cards[0]) ? PlaceSections(cards, at) : PlaceColumns(cards, at);
        // The margin above the first row is counted at the end once more.
        Content.Rect.Height = at + Padding.Total(1);
        ViewDidScroll();
    }

    private static bool IsInSection(DisplayItem card) => card.GapBeside is not null;

    /// <summary>Across the whole page.</summary>
    private static bool IsAlone(DisplayItem card) =>
        !IsInSection(card) && !card.Template.IsColumnItem && card.Template.Side == CardSide.Any;

    private static bool FillRows(List<DisplayItem> cards) => cards.TrueForAll(
        static card => card.Template.FillsRow && card.Template.Side == CardSide.Any && !IsInSection(card));

    /// <summary>As many in each row as in any other. Returns where the next card begins.</summary>
    private float PlaceSections(List<DisplayItem> cards, float at)
    {
        var sections = cards.GroupBy(static card => card.Item[SectionKey].AsText).ToArray();
        var rows = (sections.Length + Columns - 1) / Columns;
        for (var (row, first) = (0, 0); row < rows; row++)
        {
            var count = (sections.Length - first + rows - row - 1) / (rows - row);
            at = sections.Skip(first).Take(count).Select((section, i) => section.Aggregate(
                at, (top, card) => top + PlaceItem(card, top, (float)i / count, (i + 1f) / count))).Max();
            first += count;
        }

        AddInOrder([.. cards.OrderBy(static card => card.BeginsAt)]);
        return at;
    }

    /// <summary>Returns where the next card begins.</summary>
    private float PlaceColumns(List<DisplayItem> cards, float at)
    {
        if (cards.Exists(static card => card.Template.Side != CardSide.Any))
            return PlaceSides(cards, at);
        var columns = IsAlone(cards[0]) ? 1 : FillRows(cards) ? _evenColumns : Columns;
        foreach (var row in cards.Chunk(columns))
            at = PlaceRow(row, at, columns);
        AddInOrder([.. cards]);
        return at;
    }

    /// <summary>So many that no row is left half empty, if the cards need not be much wider for it. It is one number
    /// for all groups of cards on the page, which stand below each other.</summary>
    private int EvenColumns(IReadOnlyList<int> groups)
    {
        var fewer = Columns - 1;
        return fewer > 1 && groups.Any(cards => RowsOf(cards, RowsOf(cards, Columns)) == fewer)
            && groups.All(cards => RowsOf(cards, fewer) == RowsOf(cards, Columns)) ? fewer : Columns;

        static int RowsOf(int cards, int columns) => (cards + columns - 1) / columns;
    }

    private float PlaceRow(DisplayItem[] cards, float at, int columns)
    {
        var (column, height) = (0, 0f);
        foreach (var card in cards)
        {
            if (PlaceItem(card, at, (float)column / columns, (column + 1f) / columns) is var own and > 0)
            {
                column = column + 1;
                height = Math.Max(height, own);
            }
        }

        foreach (var card in cards)
        {
            if (card.Template.FillsRow && card.EndsAt > at)
                Stretch([card], card, at + height - Gap.Y - card.EndsAt);
        }

        return at + height;
    }

    /// <summary>One below the other on both sides, which end together: the cards of the shorter side share the room
    /// that is left there.</summary>
    private float PlaceSides(List<DisplayItem> cards, float at)
    {
        var sides = new[] { (Cards: new List<DisplayItem>(), End: at), (Cards: [], End: at) };
        foreach (var card in cards)
        {
            var isLeft = card.Template.Side == CardSide.Left
                || card.Template.Side == CardSide.Any && sides[0].End <= sides[1].End;
            ref var side = ref sides[isLeft ? 0 : 1];
            side.End += PlaceItem(card, side.End, isLeft ? 0 : LeftShare, isLeft ? LeftShare : 1);
            side.Cards.Add(card);
        }

        var (shorter, end) = sides[0].End < sides[1].End ? (sides[0], sides[1].End) : (sides[1], sides[0].End);
        var (left, heights) = (end - shorter.End, shorter.Cards.Sum(static card => card.EndsAt - card.BeginsAt));
        foreach (var card in shorter.Cards)
            Stretch(shorter.Cards, card, left * (card.EndsAt - card.BeginsAt) / heights);
        AddInOrder([.. cards.OrderBy(static card => card.BeginsAt)]);
        return end;
    }

    private void Stretch(List<DisplayItem> cards, DisplayItem stretched, float way)
    {
        stretched.Length = stretched.EndsAt - stretched.BeginsAt + way;
        stretched.EndsAt += way;
        foreach (var below in cards.SkipWhile(card => card != stretched).Skip(1))
        {
            below.Position = below.Position + way;
            below.BeginsAt = below.BeginsAt + way;
            below.EndsAt = below.EndsAt + way;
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

    /// <summary>Between these parts of the width. Returns the card's height and the gap below it; nothing for one that
    /// can't be shown.</summary>
    private float PlaceItem(DisplayItem item, float at, float from, float to)
    {
        try
        {
            item.Position = at;
            item.BeginsAt = at;
            item.From = from;
            item.To = to;
            item.Length = IsPageWide ? item.Template.WideHeight : 0;
            var height = item.Length > 0 ? item.Length : item.Template.StaticHeight;
            if (!CanBuildLater(item.Template))
                height = (item.Instance = BuildCard(item)).Rect.Height;
            item.EndsAt = at + height;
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
        var (rect, height) = (card.Rect, item.Length > 0 ? item.Length : card.Rect.Height);
        rect.AnchorMin = new(item.From, 1);
        rect.AnchorMax = new(item.To, 1);
        var gap = item.GapBeside ?? Gap.X;
        rect.SetOffsets(new(Edge(item.From), -item.Position - height), new(Edge(item.To) - gap, -item.Position));

        // Each card has its gap at its right, the last ones beyond the margin.
        float Edge(float part) => Padding.Left + SideMargin - (Padding.Total(0) + 2 * SideMargin - gap) * part;
    }
}
