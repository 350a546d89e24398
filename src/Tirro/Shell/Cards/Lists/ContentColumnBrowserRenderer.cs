namespace Tirro.Browser;

/// <summary>Shows the items of a page on a wide screen: some side by side, others across all columns. Each render makes
/// the cards anew.</summary>
public sealed class ContentColumnBrowserRenderer : CardListRenderer
{
    /// <summary>Of the width, where cards have a side. What is more important stands there.</summary>
    private const float LeftPart = 0.537f;

    public int Columns { get; set; } = 3;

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
        List<DisplayItem> beside = [];
        foreach (var entry in item[JsonContentString].Items)
        {
            var node = WithTemplate(entry, common);
            if (TemplateFor(node) is not { } template)
                continue;
            DisplayItem place = new(node, template);
            // Who comes back finds the page as it was.
            if (context.Animated && (place.Id is not { } id || !before.Contains(id)))
                place.Appears = NextToAppear(place, ref delay);
            if (template.IsColumnItem || template.Side != CardSide.Any)
            {
                beside.Add(place);
                continue;
            }

            at = PutBeside(beside, at);
            beside.Clear();
            at += Put(place, at, 0, 1);
            AddInOrder(place);
        }

        // The margin above the first row is counted at the end once more.
        Content.Rect.Height = PutBeside(beside, at) + Padding.Both(1);
        ViewDidScroll();
    }

    /// <summary>Returns where the next card begins.</summary>
    private float PutBeside(List<DisplayItem> cards, float at)
    {
        if (cards.Exists(static card => card.Template.Side != CardSide.Any))
            return PutOnSides(cards, at);
        var (column, rowHeight) = (0, 0f);
        foreach (var card in cards)
        {
            var height = Put(card, at, (float)column / Columns, (column + 1f) / Columns);
            if (height == 0)
                continue;
            rowHeight = Math.Max(rowHeight, height);
            if (++column == Columns)
                (at, column, rowHeight) = (at + rowHeight, 0, 0);
        }

        AddInOrder([.. cards]);
        return at + rowHeight;
    }

    /// <summary>One below the other on both sides, which end together: the highest card of the shorter side takes the
    /// room that is left there.</summary>
    private float PutOnSides(List<DisplayItem> cards, float at)
    {
        var sides = new[] { (Cards: new List<DisplayItem>(), End: at), (Cards: [], End: at) };
        foreach (var card in cards)
        {
            var isLeft = card.Template.Side == CardSide.Left
                || card.Template.Side == CardSide.Any && sides[0].End <= sides[1].End;
            ref var side = ref sides[isLeft ? 0 : 1];
            side.End += Put(card, side.End, isLeft ? 0 : LeftPart, isLeft ? LeftPart : 1);
            side.Cards.Add(card);
        }

        var (shorter, end) = sides[0].End < sides[1].End ? (sides[0], sides[1].End) : (sides[1], sides[0].End);
        if (shorter.Cards.MaxBy(static card => card.EndsAt - card.BeginsAt) is { } highest)
            Stretch(shorter.Cards, highest, end - shorter.End);
        AddInOrder([.. cards.OrderBy(static card => card.BeginsAt)]);
        return end;
    }

    private void Stretch(List<DisplayItem> cards, DisplayItem stretched, float way)
    {
        stretched.Length = stretched.EndsAt - stretched.BeginsAt + way;
        stretched.EndsAt += way;
        foreach (var below in cards.SkipWhile(card => card != stretched).Skip(1))
            (below.At, below.BeginsAt, below.EndsAt) = (below.At + way, below.BeginsAt + way, below.EndsAt + way);
        foreach (var card in cards)
            if (card.Instance is { } made)
                Stand(card, made);
    }

    private void AddInOrder(params IEnumerable<DisplayItem> cards)
    {
        foreach (var card in cards)
            if (card.EndsAt > card.BeginsAt)
                Add(card);
    }

    /// <summary>Between these parts of the width. Returns the card's height and the gap below it; nothing for one that
    /// can't be shown.</summary>
    private float Put(DisplayItem item, float at, float from, float to)
    {
        try
        {
            (item.At, item.BeginsAt, item.From, item.To) = (at, at, from, to);
            item.Length = IsPageWide ? item.Template.WideHeight : 0;
            var height = item.Length > 0 ? item.Length : item.Template.StaticHeight;
            if (!CanWait(item.Template))
                height = (item.Instance = Make(item)).Rect.Height;
            item.EndsAt = at + height;
            return height + Gap.Y;
        }
        catch (Exception error)
        {
            Log.Error($"Error while rendering {item.Item.AsText}: {error}");
            return 0;
        }
    }

    private protected override void Stand(DisplayItem item, SceneObject card)
    {
        var (rect, height) = (card.Rect, item.Length > 0 ? item.Length : card.Rect.Height);
        (rect.AnchorMin, rect.AnchorMax) = (new(item.From, 1), new(item.To, 1));
        rect.SetOffsets(new(Edge(item.From), -item.At - height), new(Edge(item.To) - Gap.X, -item.At));

        // Each card has its gap at its right, the last ones beyond the margin.
        float Edge(float part) =>
            Padding.Left + Aside - (Padding.Both(0) + 2 * Aside - Gap.X) * part;
    }
}
