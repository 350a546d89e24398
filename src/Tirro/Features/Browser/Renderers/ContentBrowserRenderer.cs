/*
 * Lays out a page's items in one line, down or across, and reuses cards between renders by item
 * id. Render walks through the items with a running position: Place finds or makes each card, Put
 * stands it there and starts a move from its old place, and RemoveAllBut takes away cards whose
 * ids are gone. Where the length is known and the list virtualizes, only a DisplayItem with a
 * constructor is added, and the card is made later. The id is the key to both _cards and _moves,
 * so it must be unique within a page; a second item with the same id would take over the first
 * one's card.
 */
namespace Tirro.Browser;

/// <summary>
/// Horizontal gives axis 0 and any other value axis 1, so an unset layout, which is 0, runs down.
/// </summary>
public enum ContentLayout
{
    Horizontal = 1,
    Vertical = 2,
}

/// Shows the items of a page one after the other. Cards keep their objects from one render to the next as long as
/// their items keep their ids, and move to their new places.
public class ContentBrowserRenderer : CardListRenderer
{
    /// <summary>
    /// Cards that move less than this keep their size on the way. A move of 200 up grows to 1.1,
    /// one of 200 down shrinks to 0.9.
    /// </summary>
    private const float FarAway = 80;

    /// <summary>
    /// Holds only cards that were made and whose items have an id. Cards without one are made anew
    /// by each render.
    /// </summary>
    private readonly Dictionary<string, Card> _cards = [];
    /// <summary>
    /// The running moves by item id, so that a later render can stop one or carry on from it.
    /// </summary>
    private readonly Dictionary<string, Tween> _moves = [];

    public ContentLayout Layout { get; init; } = ContentLayout.Vertical;

    /// After each card.
    public float Spacing { get; init; }

    public float TranslateDuration { get; init; } = 0.6f;

    protected override int Axis => Layout == ContentLayout.Horizontal ? 0 : 1;

    /// Where the first card stands. Lists of another form count their places in their own way.
    protected virtual float Beginning => Padding.Before(Axis);

    /// <summary>
    /// The template is kept to notice when an item with the same id needs another kind of card.
    /// </summary>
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

        ForgetPlaces();
        var kept = _cards.Values.Select(static card => card.Object).ToHashSet();
        // Goes through a copy, as destroying a child changes the list of children.
        foreach (var child in Content.Children.ToArray())
            if (child.Tag != TemporaryRendererTag && !kept.Contains(child))
                child.Destroy();
        HashSet<string> ids = [];
        var at = Beginning;
        var delay = 0f;
        foreach (var entry in item[JsonContentString].Items)
            try
            {
                var node = WithTemplate(entry, item["template"]);
                var id = node.Has("id") ? node["id"].AsText : null;
                if (id is not null)
                    ids.Add(id);
                // Asked before Place, which enters new cards into _cards. Only new items with an
                // id push the delay on, so that they appear one after the other, up to the longest
                // delay.
                var isNew = id is null || !_cards.ContainsKey(id);
                // If this throws, the position stays as it was and the next item begins there.
                at = Place(node, id, at, delay, context);
                if (isNew && id is not null)
                    delay = Math.Min(delay + AnimationStagger, AnimationMaxDelay);
            }
            catch (Exception error)
            {
                Log.Error($"Error while rendering {entry.AsText}: {error}");
            }

        // Length and removals come before the view looks at its scroll position, so that it works
        // with the finished list.
        Measure(at);
        RemoveAllBut(ids, context.Animated);
        ViewDidScroll();
    }

    /// Returns where the next card begins.
    private float Place(JsonNode node, string? id, float at, float delay, IContentRenderingContext context)
    {
        var template = TemplateFor(node);
        SceneObject? card = null;
        // The entry is taken out here and put back below only if the template is still the same;
        // otherwise the old card is destroyed. An item without a template takes up no space.
        if (id is not null && _cards.Remove(id, out var known) && known.Object.Exists)
            if (known.Template == template?.Template)
                card = known.Object;
            else
                known.Object.Destroy();
        if (template is not { } found)
            return at;
        if (id is not null && card is not null)
            _cards[id] = new(card, found.Template);
        var isAnimated = context.Animated && id is not null;
        // A moment, not a duration, because Make may run long after this render. A card with a
        // delay of 0.2 that is made 0.5 seconds later appears at once.
        var begin = Stage.Running.Clock.UnscaledTime + delay;
        // Without a known length the next card's place can't be told before this one is made, so
        // it is made at once.
        Func<SceneObject>? constructor = found.StaticHeight <= 0 || VirtualizeScrollRect is null ? null : Make;
        if (card is null && constructor is not null)
        {
            // Nothing is made yet. At 100 with a length of 80 and a spacing of 10, the next card
            // begins at 190.
            var (first, last) = PartOf(at, found.StaticHeight);
            Add(new(first, last) { Id = id, Constructor = constructor });
            return PlaceAfter(at, found.StaticHeight);
        }

        var isKnown = card is not null;
        if (card is null)
            card = Make();
        else
            card.Get<ContentItemRenderer>()?.Render(node, context);
        return Put(card, id, at, found.StaticHeight, isKnown && context.Animated, constructor);

        SceneObject Make()
        {
            var card = found.Template.Make(Content);
            var rect = card.Rect;
            // Across the list first, for cards that draw themselves by their width.
            Stand(card.Object, at, found.StaticHeight);
            if (node.Has("height"))
                SetLength(rect, node["height"].AsFloat);
            card.Render(node, context);
            // The content may decide the length, so the layout has to run before the card is stood
            // and measured for good.
            Stage.Running.Layout.Now(card.Object);
            Stand(card.Object, at, found.StaticHeight);
            if (id is not null)
                _cards[id] = new(card.Object, found.Template);
            var (from, to) = PartOf(at, rect.Size[Axis]);
            if (isAnimated && IsVisible(from, to))
                Appear(card.Object, (float)Math.Max(0, begin - Stage.Running.Clock.UnscaledTime));
            // Who comes back to it finds it there.
            isAnimated = false;
            return card.Object;
        }
    }

    /// The part of the list that a card of this length takes.
    protected virtual (float From, float To) PartOf(float at, float length) => (at, at + length);

    protected virtual float PlaceAfter(float at, float length) => at + length + Spacing;

    private float Put(
        SceneObject card, string? id, float at, float staticHeight, bool animated, Func<SceneObject>? constructor)
    {
        var length = card.Rect.Size[Axis];
        // Read before Stand overwrites the position. A card is moved visibly if it was in view
        // before or is now.
        var (from, wasVisible) = (card.Rect.Position, IsVisible(BeginOf(card.Rect), BeginOf(card.Rect) + length));
        // A move left running would pull the card away from the place that it gets below, and
        // could leave it at a passing size.
        if (!animated && id is not null && _moves.Remove(id, out var running))
        {
            running.Kill();
            card.Rect.Scale = Vector2.One;
        }

        Stand(card, at, staticHeight);
        var (first, last) = PartOf(at, length);
        Add(new(first, last) { Id = id, Instance = card, Constructor = constructor });
        if (animated && id is not null && (wasVisible || IsVisible(first, last)))
            Move(card.Rect, id, from);
        return PlaceAfter(at, length);
    }

    /// <summary>
    /// Offsets count upwards from the top edge, so a card that begins at 120 has an upper offset of
    /// -120.
    /// </summary>
    private float BeginOf(RectNode rect) => Axis == 0 ? rect.OffsetMin.X : -rect.OffsetMax.Y;

    /// Fills the list across, and keeps its length along it.
    protected virtual void Stand(SceneObject card, float at, float staticHeight)
    {
        var (rect, length) = (card.Rect, card.Rect.Size[Axis]);
        if (Axis == 0)
        {
            (rect.AnchorMin, rect.AnchorMax) = (Vector2.Zero, new(0, 1));
            rect.SetOffsets(new(at, Padding.Bottom), new(at + length, -Padding.Top));
        }
        else
        {
            (rect.AnchorMin, rect.AnchorMax) = (new(0, 1), Vector2.One);
            // At 100 with a length of 50, the card reaches from -150 to -100 below the top.
            rect.SetOffsets(new(Padding.Left, -at - length), new(-Padding.Right, -at));
        }
    }

    private void SetLength(RectNode rect, float length)
    {
        if (Axis == 0)
            rect.Width = length;
        else
            rect.Height = length;
    }

    /// The margin before the first card is counted at the end once more.
    protected virtual void Measure(float end)
    {
        // With margins of 10 and 20, one card of 100 and a spacing of 5, the end is 115 and the
        // length 145.
        var (rect, length) = (Content.Rect, end + Padding.Both(Axis));
        if (Axis == 0)
            rect.Width = length;
        else
            rect.Height = length;
    }

    private void RemoveAllBut(HashSet<string> ids, bool animated)
    {
        // Works on a copy, since the loop removes entries.
        foreach (var (id, card) in _cards.Where(card => !ids.Contains(card.Key)).ToArray())
        {
            _cards.Remove(id);
            _moves.Remove(id);
            if (!card.Object.Exists)
                continue;
            // Tweens of the object and of its rect stop first, so that none goes on working on a
            // card that is leaving.
            Stage.Running.Tweens.Kill(card.Object);
            Stage.Running.Tweens.Kill(card.Object.Rect);
            if (animated && card.Object is { Active: true })
                Disappear(card.Object);
            else
                card.Object.Destroy();
        }
    }

    /// A little larger on the way up and smaller on the way down.
    protected virtual float GrowthOn(Vector2 way) => way.Length() < FarAway ? 1 : way.Y > 0 ? 1.1f : 0.9f;

    /// From the old place to the present one.
    private void Move(RectNode rect, string id, Vector2 from)
    {
        var to = rect.Position;
        // A card from far away slides over one screen at most: to -1000 from -5000 with a viewport
        // of 600, it starts at -1600.
        if (VirtualizeScrollRect is { } view)
            from = Vector2.Clamp(from, to - view.Viewport.Size, to + view.Viewport.Size);
        var way = Vector2.Distance(from, to);
        if (way <= 0.5f)
            return;
        var (seconds, ease) = (TranslateDuration, Ease.InOutSine);
        var peak = GrowthOn(to - from);
        // An interrupted move passes on its remaining time and present size, so that the card
        // neither slows down nor jumps in size. After 0.2 of 0.6 seconds, 0.4 are left.
        if (_moves.Remove(id, out var running) && running is { IsOver: false, IsComplete: false })
        {
            (seconds, ease, peak) = (running.Length - running.Position, Ease.OutSine, rect.Scale.X);
            running.Kill();
        }

        // Stand has put the card at its goal already, so it goes back to where the move starts.
        rect.Position = from;
        _moves[id] = new Sequence(rect.Object)
            .Insert(0, rect.TweenPosition(to, seconds).Ease(ease))
            .Insert(0, rect.TweenScale(peak, seconds / 2).Ease(Ease.InSine))
            .Insert(seconds / 2, rect.TweenScale(1, seconds / 2).Ease(Ease.OutSine))
            .OwnedBy(this).Completed(() => _moves.Remove(id));
    }
}
