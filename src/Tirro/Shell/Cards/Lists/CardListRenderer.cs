using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The base of all lists of cards. An item's type decides which card shows it. Cards are created when they
/// come into view.</summary>
public abstract class CardListRenderer : ContentItemRenderer, ISizeListener, IVirtualList
{
    /// <summary>Children of the content with this tag aren't cards, and stay when the list is rendered again.</summary>
    public const string TemporaryRendererTag = "TemporaryRenderer";

    /// <summary>The scale at which a card starts to fade in, and ends when it fades out.</summary>
    private const float HiddenScale = 0.7f;

    /// <summary>The maximum number of hidden cards that are kept for scrolling back. Older ones are destroyed, and
    /// created again when they are needed.</summary>
    private const int MaxHiddenCards = 24;

    private readonly List<DisplayItem> _displayItems = [];
    private readonly Queue<DisplayItem> _hidden = [];
    private (int First, int End)? _visibleIndices;
    private float _sideMargin;
    private Dictionary<string, ContentItemTemplate>? _templates;
    private ContentItemTemplate? _latestTemplate;
    private IContentRenderingContext? _context;

    /// <summary>The items of the last render, in their order on the page.</summary>
    internal IReadOnlyList<DisplayItem> DisplayItems => _displayItems;

    public IReadOnlyList<ContentItemTemplate> Templates { get; init; } = [];

    /// <summary>The template for items whose type has none of its own.</summary>
    public Template<ContentItemRenderer>? FallbackTemplate { get; init; }

    /// <summary>The parent of the cards. The list sets its size.</summary>
    public required SceneObject Content { get; init; }

    /// <summary>The view that scrolls the list. Without one, all cards exist all the time.</summary>
    public ScrollView? VirtualizeScrollRect { get; init; }

    /// <summary>The distance before the visible part within which cards are kept, in logical pixels.</summary>
    public float VirtualizeOverdrawBefore { get; init; } = 100;

    /// <summary>The distance behind the visible part within which cards are kept, in logical pixels.</summary>
    public float VirtualizeOverdrawAfter { get; init; } = 100;

    public Padding Padding { get; init; }

    /// <summary>Whether the list is as wide as the page, with its cards in the middle.</summary>
    public bool FillsPage { get; init; }

    /// <summary>The JSON key of the page's list of items.</summary>
    public string JsonContentString { get; init; } = "content";

    /// <summary>The seconds in which a card fades in or out.</summary>
    public float AppearDisappearDuration { get; init; } = 0.25f;

    /// <summary>The delay from one new card's fade-in to the next, in seconds.</summary>
    public float AnimationStagger { get; init; } = 0.075f;

    /// <summary>The maximum delay of a card's fade-in, in seconds. All further cards fade in together.</summary>
    public float AnimationMaxDelay { get; init; } = 0.5f;

    /// <summary>The axis along which the list scrolls: 0 to the right, 1 downwards.</summary>
    protected virtual int Axis => 1;

    /// <summary>The space that a wide page leaves free on each side, in addition to the margin.</summary>
    private protected float SideMargin => FillsPage ? PageFrame.GetSideMargin(Content.Rect.Width) : 0;

    /// <summary>Keeps the context for cards that come into view later.</summary>
    public override void Render(JsonNode item, IContentRenderingContext context) => _context = context;

    /// <summary>Removes all items, and destroys their cards.</summary>
    public virtual void Clear()
    {
        ClearItems();
        Content.DestroyChildren();
    }

    /// <summary>Makes the cards that have come into view, and hides those that have left it.</summary>
    public void ViewDidScroll()
    {
        if (VirtualizeScrollRect is null || _displayItems.Count == 0)
            return;
        var (from, to) = GetVisiblePart();
        var first = 0;
        for (var end = _displayItems.Count; first < end;)
        {
            var middle = (first + end) / 2;
            if (_displayItems[middle].MaxEndSoFar < from)
                first = middle + 1;
            else
                end = middle;
        }

        // The card before stays focusable, however tall the first visible one is.
        first = Math.Max(0, first - 1);
        var last = first;
        while (last < _displayItems.Count && _displayItems[last].BeginsAt <= to)
            last++;
        if ((first, last) == _visibleIndices)
            return;
        var previousIndices = _visibleIndices ?? (0, _displayItems.Count);
        for (var i = previousIndices.First; i < previousIndices.End; i++)
        {
            if ((i < first || i >= last) && _displayItems[i].Hide())
                _hidden.Enqueue(_displayItems[i]);
        }

        while (_hidden.Count > MaxHiddenCards)
            _hidden.Dequeue().DestroyHiddenCard();
        for (var i = first; i < last; i++)
            (_displayItems[i].Instance ??= BuildCard(_displayItems[i])).Active = true;
        _visibleIndices = (first, last);
        SortChildren(_displayItems[first..last]);
    }

    /// <summary>Creates the nearest card with a control on both sides of the visible part, so that the Tab key can
    /// continue there. A horizontal row needs none, because it is a single stop for the Tab key.</summary>
    public void ShowEnds()
    {
        if (Axis != 1 || _visibleIndices is not { } visible)
            return;
        ShowNearestControl(_displayItems[..visible.First]);
        ShowNearestControl(Enumerable.Reverse(_displayItems[visible.End..]));
        SortChildren(_displayItems.Where(static item => item.Instance is { Active: true }));
    }

    /// <summary>The id of the item whose card contains this object, or null.</summary>
    public string? FindItemId(SceneObject descendant) =>
        _displayItems.Find(item => item.Instance is { } card && (descendant == card || descendant.IsBelow(card)))?.Id;

    /// <summary>The offset of an item's card from the beginning of the list, or null.</summary>
    public float? FindCardPosition(string? id) => _displayItems.Find(item => id is not null && item.Id == id)?.BeginsAt;

    /// <summary>The distance of the middle of an item's card from the beginning of the list, or null.</summary>
    public float? FindCardCentre(string id) =>
        _displayItems.Find(item => item.Id == id) is { } item ? (item.BeginsAt + item.EndsAt) / 2 : null;

    /// <summary>Whether the height of some cards depends on the width of the list.</summary>
    public virtual bool DependsOnWidth =>
        _displayItems.Exists(static item => item.Template.StaticHeight <= 0 && !item.Item.Has("height"));

    /// <summary>The id of the first card that begins in the visible part, or null if the list stands at its
    /// beginning.</summary>
    public string? FirstVisibleId
    {
        get
        {
            var scrolled = GetVisiblePart().From + VirtualizeOverdrawBefore;
            return scrolled > Padding.Leading(Axis) ? _displayItems.Find(item => item.BeginsAt >= scrolled)?.Id : null;
        }
    }

    public void SizeChanged()
    {
        if (_sideMargin != SideMargin)
            UpdateSideMargin();
        ViewDidScroll();
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        if (VirtualizeScrollRect is { } view)
            SubscribeUntilDisable(view.Moved, _ => ViewDidScroll());
    }

    /// <summary>Completes running animations, so that cards stand at their new positions.</summary>
    protected override void DisableStep()
    {
        Stage.Running.Tweens.Kill(this, complete: true);
        base.DisableStep();
    }

    /// <summary>Creates cards until one has a control that can get the focus, which texts and headings don't have.
    /// Tries only as many cards as can be kept hidden.</summary>
    private void ShowNearestControl(IEnumerable<DisplayItem> items)
    {
        foreach (var item in items.Take(MaxHiddenCards))
        {
            var card = item.Instance ??= BuildCard(item);
            card.Active = true;
            if (card.GetAllBelow<IFocusable>().Any(static control => control.CanFocus))
                return;
            item.Hide();
            _hidden.Enqueue(item);
        }
    }

    /// <summary>Sorts the visible cards' objects like their items, since the Tab key follows the order of
    /// objects.</summary>
    private static void SortChildren(IEnumerable<DisplayItem> visibleItems)
    {
        SceneObject[] cards = [.. visibleItems.Select(static item => item.Instance).OfType<SceneObject>()];
        if (cards.Zip(cards.Skip(1)).All(static pair => pair.First.Index < pair.Second.Index))
            return;
        foreach (var card in cards)
            card.MoveToFront();
    }

    private void UpdateSideMargin()
    {
        _sideMargin = SideMargin;
        Stage.Running.Tweens.Kill(this, complete: true);
        foreach (var item in _displayItems)
        {
            if (item.Instance is { } card)
                PositionCard(item, card);
        }
    }

    private protected void Add(DisplayItem item)
    {
        item.MaxEndSoFar = _displayItems is [.., var last] ? Math.Max(last.MaxEndSoFar, item.EndsAt) : item.EndsAt;
        _displayItems.Add(item);
    }

    /// <summary>Moves the card to the position of its item.</summary>
    private protected abstract void PositionCard(DisplayItem item, SceneObject card);

    /// <summary>Whether the card can wait until it comes into view, since its size is known without it.</summary>
    private protected bool CanBuildLater(ContentItemTemplate template) =>
        template.StaticHeight > 0 && VirtualizeScrollRect is not null;

    protected virtual ContentItemRenderer InstantiateTemplate(Template<ContentItemRenderer> template) =>
        template.Make(Content);

    private protected virtual SceneObject BuildCard(DisplayItem item)
    {
        var card = InstantiateTemplate(item.Template.Template);
        if (item.Length > 0)
            SetLength(card.Rect, item.Length);
        // Positioned before it renders, since some cards draw themselves by their width.
        PositionCard(item, card.Object);
        if (item.Item.Has("height"))
            SetLength(card.Rect, item.Item["height"].AsFloat);
        card.Render(item.Item, _context ?? throw new InvalidOperationException("Nothing has been rendered yet."));
        Stage.Running.Layout.ForceUpdate(card.Object);
        PositionCard(item, card.Object);
        var end = item.BeginsAt + card.Rect.Size[Axis];
        if (item is { AppearTime: { } time, Id: not null } && IsVisible(item.BeginsAt, end))
            FadeIn(card.Object, (float)Math.Max(0, time - Stage.Running.Clock.UnscaledTime));
        // It fades in only once.
        item.AppearTime = null;
        return card.Object;
    }

    /// <summary>Removes all items, but leaves their cards.</summary>
    protected void ClearItems()
    {
        _displayItems.Clear();
        _hidden.Clear();
        _visibleIndices = null;
    }

    /// <summary>Returns the template for the item's type, or null if there is none. The item is skipped then.</summary>
    private protected ContentItemTemplate? FindTemplate(JsonNode item)
    {
        _templates ??= Templates.ToDictionary(static template => template.Id);
        var type = item["type"].AsText;
        // In long lists most neighbours are of one type.
        if (_latestTemplate?.Id == type)
            return _latestTemplate;
        if (_templates.TryGetValue(type, out var template))
            return _latestTemplate = template;
        if (FallbackTemplate is { } fallback)
            return _latestTemplate = new(type, fallback);
        Log.Warning($"No card shows items of the type \"{type}\", such as \"{item["id"].AsText}\". "
            + "The templates of the page have none for it.");
        return null;
    }

    /// <summary>Merges the values that the page gives to all its items into the item.</summary>
    private protected static JsonNode MergeCommonValues(JsonNode item, JsonNode commonValues)
    {
        if (!commonValues.Exists)
            return item;
        var merged = item.DeepCopy();
        foreach (var (key, value) in commonValues.Members)
            merged[key] = value;
        return merged;
    }

    private protected (float From, float To) GetVisiblePart()
    {
        if (VirtualizeScrollRect is not { } view)
            return (float.NegativeInfinity, float.PositiveInfinity);
        var scrolled = Axis == 0 ? -Content.Rect.Position.X : Content.Rect.Position.Y;
        return (
            scrolled - VirtualizeOverdrawBefore,
            scrolled + view.Viewport.Size[Axis] + VirtualizeOverdrawAfter);
    }

    private protected bool IsVisible(float beginsAt, float endsAt)
    {
        var (from, to) = GetVisiblePart();
        return endsAt >= from && beginsAt <= to;
    }

    /// <summary>Returns the time at which this card fades in, and increases the delay for the next one.</summary>
    private protected double NextAppearTime(DisplayItem item, ref float delay)
    {
        var time = Stage.Running.Clock.UnscaledTime + delay;
        if (delay < AnimationMaxDelay && item.Id is not null)
            delay = Math.Min(delay + AnimationStagger, AnimationMaxDelay);
        return time;
    }

    private protected void SetLength(RectNode rect, float length)
    {
        if (Axis == 0)
            rect.Width = length;
        else
            rect.Height = length;
    }

    /// <summary>Fades and scales the card in, if it has a group.</summary>
    private void FadeIn(SceneObject card, float delay)
    {
        if (card.Get<Group>() is not { } group)
            return;
        var alpha = group.Alpha;
        group.Alpha = 0;
        card.Rect.Scale = new(HiddenScale);
        new Sequence(card)
            .Insert(0, card.Rect.TweenScale(1, AppearDisappearDuration))
            .Insert(0, Fade(group, alpha)).After(delay).OwnedBy(this);
    }

    private protected void FadeOutAndDestroy(SceneObject card)
    {
        Sequence leaving = new(card);
        leaving.Insert(0, card.Rect.TweenScale(HiddenScale, AppearDisappearDuration));
        if (card.Get<Group>() is { } group)
            leaving.Insert(0, Fade(group, 0));
        leaving.OwnedBy(this).Completed(card.Destroy).Killed(card.Destroy);
    }

    private protected Tween Fade(Group group, float alpha) =>
        group.TweenAlpha(alpha, AppearDisappearDuration);
}
