namespace Tirro.Shell;

/// <summary>How a list places its cards.</summary>
public enum ContentLayout
{
    /// <summary>Each card stands where its template puts it.</summary>
    None,
    Horizontal,
    Vertical,
}

/// <summary>Shows the items of a page one after the other. Cards keep their objects from one render to the next as long
/// as their items keep their ids, and move to their new places.</summary>
public class ContentBrowserRenderer : CardListRenderer
{
    /// <summary>Cards that move at least this far change their scale on the way. In logical pixels.</summary>
    private const float LongMoveDistance = 80;

    private readonly Dictionary<string, Card> _cards = [];
    private readonly Dictionary<string, Tween> _moves = [];

    public ContentLayout Layout { get; init; } = ContentLayout.Vertical;

    /// <summary>The gap after each card.</summary>
    public float Spacing { get; init; }

    /// <summary>The length of all cards along the list, or 0 if each has its own.</summary>
    public float CardLength { get; set; }

    /// <summary>The seconds in which a kept card moves to its new position.</summary>
    public float TranslateDuration { get; init; } = 0.6f;

    protected override int Axis => Layout == ContentLayout.Horizontal ? 0 : 1;

    /// <summary>The <see cref="DisplayItem.Position"/> of the first card.</summary>
    protected virtual float FirstPosition => Padding.Leading(Axis);

    private readonly record struct Card(SceneObject Object, Template<ContentItemRenderer> Template);

    public override void Clear()
    {
        _cards.Clear();
        base.Clear();
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        if (!item.Exists)
        {
            Clear();
            return;
        }

        base.Render(item, context);
        ClearItems();
        var kept = _cards.Values.Select(static card => card.Object).ToHashSet();
        foreach (var child in Content.Children.ToArray())
        {
            if (child.Tag != TemporaryRendererTag && !kept.Contains(child))
                child.Destroy();
        }

        HashSet<string> shownIds = [];
        var position = FirstPosition;
        var delay = 0f;
        var common = item["template"];
        // The first cards of a list inside a card appear together with that card.
        var fadesIn = context.Animated && (kept.Count > 0 || Object.Parent?.GetAbove<ContentItemRenderer>() is null);
        foreach (var entry in item[JsonContentString].Items)
        {
            try
            {
                var node = MergeCommonValues(entry, common);
                if (FindTemplate(node) is not { } template)
                    continue;
                DisplayItem displayItem = new(node, template) { Position = position, Length = CardLength };
                var reusedCard = FindReusableCard(displayItem, shownIds);
                if (fadesIn && reusedCard is null)
                    displayItem.AppearTime = NextAppearTime(displayItem, ref delay);
                position = PlaceItem(displayItem, reusedCard, context);
                Add(displayItem);
                if (displayItem is { Instance: not null, Id: { } id })
                    shownIds.Add(id);
            }
            catch (Exception error)
            {
                Log.Error($"Error while rendering {entry.AsText}: {error}");
            }
        }

        SetContentLength(position);
        RemoveAllBut(shownIds, context.Animated);
        ViewDidScroll();
    }

    private protected override SceneObject BuildCard(DisplayItem item)
    {
        var card = base.BuildCard(item);
        if (item.Id is { } id)
            _cards[id] = new(card, item.Template.Template);
        return card;
    }

    private protected override void PositionCard(DisplayItem item, SceneObject card) =>
        PositionCard(card, item.Position, item.Template.StaticHeight);

    /// <summary>The card that the item had in the last render, or null if its template has changed or another item uses
    /// it.</summary>
    private SceneObject? FindReusableCard(DisplayItem item, HashSet<string> usedIds)
    {
        if (_cards.Count == 0 || item.Id is not { } id || !_cards.TryGetValue(id, out var reusedCard) ||
            usedIds.Contains(id) || !reusedCard.Object.Exists)
        {
            return null;
        }

        if (reusedCard.Template == item.Template.Template)
            return reusedCard.Object;
        reusedCard.Object.Destroy();
        return null;
    }

    /// <summary>Returns the part of the list that a card covers, in logical pixels from its beginning.</summary>
    protected virtual (float From, float To) GetCardRange(float position, float length) =>
        (position, position + length);

    protected virtual float GetNextPosition(float position, float length) => position + length + Spacing;

    /// <summary>Positions an item, and creates its card unless that can wait until it is visible. Returns the position
    /// of the next item.</summary>
    private float PlaceItem(DisplayItem item, SceneObject? reusedCard, IContentRenderingContext context)
    {
        var length = item.Length > 0 ? item.Length : item.Template.StaticHeight;
        (item.BeginsAt, item.EndsAt) = GetCardRange(item.Position, length);
        if (reusedCard is null && CanBuildLater(item.Template))
            return GetNextPosition(item.Position, length);
        if (reusedCard is not null && item.Length > 0)
            SetLength(reusedCard.Rect, item.Length);
        reusedCard?.Get<ContentItemRenderer>()?.Render(item.Item, context);
        var card = item.Instance = reusedCard ?? BuildCard(item);
        length = card.Rect.Size[Axis];
        (item.BeginsAt, item.EndsAt) = GetCardRange(item.Position, length);
        if (reusedCard is not null)
            MoveCard(item, reusedCard, context.Animated);
        return GetNextPosition(item.Position, length);
    }

    /// <summary>Moves a kept card to its new position, animated if it is visible.</summary>
    private void MoveCard(DisplayItem item, SceneObject card, bool animated)
    {
        var rect = card.Rect;
        var id = item.Id!;
        var from = rect.Position;
        var begin = Axis == 0 ? rect.OffsetMin.X : -rect.OffsetMax.Y;
        var wasVisible = IsVisible(begin, begin + rect.Size[Axis]);
        var running = _moves.Remove(id, out var move) && move is { IsOver: false, IsComplete: false } ? move : null;
        // Its target is outdated.
        running?.Kill();
        PositionCard(item, card);
        if (animated && (wasVisible || IsVisible(item.BeginsAt, item.EndsAt))
            && Vector2.Distance(from, rect.Position) > 0.5f)
        {
            AnimateMove(rect, id, from, running);
        }
        else if (running is not null)
        {
            rect.Scale = Vector2.One;
        }
    }

    /// <summary>Stretches the card across the list, and keeps its length along it.</summary>
    protected virtual void PositionCard(SceneObject card, float position, float staticHeight)
    {
        if (Layout == ContentLayout.None)
            return;
        var rect = card.Rect;
        var length = card.Rect.Size[Axis];
        if (Axis == 0)
        {
            rect.AnchorMin = Vector2.Zero;
            rect.AnchorMax = new(0, 1);
            rect.SetOffsets(new(position, Padding.Bottom), new(position + length, -Padding.Top));
        }
        else
        {
            rect.AnchorMin = new(0, 1);
            rect.AnchorMax = Vector2.One;
            rect.SetOffsets(
                new(Padding.Left + SideMargin, -position - length), new(-Padding.Right - SideMargin, -position));
        }
    }

    /// <summary>Sets the size of the content.</summary>
    protected virtual void SetContentLength(float end)
    {
        if (Layout == ContentLayout.None)
            return;
        var rect = Content.Rect;
        var length = end + Padding.Total(Axis);
        if (Axis == 0)
            rect.Width = length;
        else
            rect.Height = length;
    }

    private void RemoveAllBut(HashSet<string> ids, bool animated)
    {
        foreach (var (id, card) in _cards.Where(card => !ids.Contains(card.Key)).ToArray())
        {
            _cards.Remove(id);
            _moves.Remove(id);
            if (!card.Object.Exists)
                continue;
            Stage.Running.Tweens.Kill(card.Object);
            Stage.Running.Tweens.Kill(card.Object.Rect);
            if (animated && card.Object is { Active: true })
                FadeOutAndDestroy(card.Object);
            else
                card.Object.Destroy();
        }
    }

    /// <summary>Returns the scale in the middle of a move: larger for a long move up, smaller for a long move
    /// down.</summary>
    protected virtual float GetPeakScale(Vector2 distance) =>
        distance.Length() < LongMoveDistance ? 1 : distance.Y > 0 ? 1.1f : 0.9f;

    /// <summary>Animates the card from its old position to the new one. If an earlier move is still running, it takes
    /// only the remaining time.</summary>
    private void AnimateMove(RectNode rect, string id, Vector2 from, Tween? earlierMove)
    {
        var to = rect.Position;
        if (VirtualizeScrollRect is { } view)
            from = Vector2.Clamp(from, to - view.Viewport.Size, to + view.Viewport.Size);
        var (seconds, ease, peak) = earlierMove is null
            ? (TranslateDuration, Ease.InOutSine, GetPeakScale(to - from))
            : (earlierMove.Duration - earlierMove.Position, Ease.OutSine, rect.Scale.X);
        rect.Position = from;
        _moves[id] = new Sequence(rect.Object)
            .Insert(0, rect.TweenPosition(to, seconds).Ease(ease))
            .Insert(0, rect.TweenScale(peak, seconds / 2).Ease(Ease.InSine))
            .Insert(seconds / 2, rect.TweenScale(1, seconds / 2).Ease(Ease.OutSine))
            .OwnedBy(this).Completed(() => _moves.Remove(id));
    }
}
