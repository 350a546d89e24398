using Orvo.Core.Extensions;

namespace Orvo.UI.Visual;

/// <summary>For more tabs than a screen is wide: the strip scrolls so that the selected tab stands in the middle where
/// it can, and the mark follows the finger that turns the pages.</summary>
public sealed class ScrollableTabBarController : TabBarController
{
    private const float Whole = 0.0001f;

    private int _newIndex;
    private bool _isUpdating;
    private bool _isClickedTab;
    private bool _isConnected;

    /// <summary>Between which tabs the mark stands, and where that was.</summary>
    private (float Position, float Place) _marked;

    /// <summary>The visible part of the strip.</summary>
    public required RectNode Container { get; init; }

    /// <summary>Where a tab counts as fully visible; without one, in the container.</summary>
    public RectNode? VisibilityContainer { get; init; }

    /// <summary>Seconds that the strip takes to its new place.</summary>
    public float AnimationTime { get; init; } = 0.25f;

    /// <summary>Hears of every selection, after all who hear it from any bar.</summary>
    public EngineEventWithTabBarItem OnScrollTabItemSelected { get; init; } = new();

    public EngineEventWithFloat OnScrollPositionChange { get; init; } = new();

    public EngineEventWithFloat OnScrollPositionChangeEnd { get; init; } = new();

    /// <summary>Where the tabs stand on the strip, for a page that has not laid them out yet.</summary>
    public Func<IReadOnlyList<Vector2>>? OnTabItemPositions { get; set; }

    /// <summary>Hears where the strip stands, for a page that comes back to it.</summary>
    public Action<Vector2>? OnWriteTabBarPosition { get; set; }

    /// <summary>The page is putting the strip where it was: that place is no news.</summary>
    public bool IsRestoring { get; set; }

    private RectNode Strip => TabBar.ItemContainer;

    public override void Render()
    {
        base.Render();
        if (!_isConnected && PageScroll is not null)
        {
            PageScroll.OnPositionChange.AddListener(OnPagesMoved);
            PageScroll.OnPositionChangeEnd.AddListener(OnScrollPositionChangeEnd.Raise);
        }

        _isConnected = true;
        MoveIndicator(PageScroll?.ActivePosition ?? SelectedIndex);
    }

    public override void OnSelected(TabBarItem item)
    {
        base.OnSelected(item);
        OnScrollTabItemSelected.Raise(item);
        ScrollTo(item);
    }

    /// <summary>Shows the tab's page, and as much of its neighbours on the strip as there is room for.</summary>
    public void ScrollTo(TabBarItem item) => ScrollTo(item, animated: true);

    public void ScrollToImmediate(TabBarItem item) => ScrollTo(item, animated: false);

    public void SetTabImmediate(int index)
    {
        SetTab(index);
        ScrollToImmediate(TabBar.Items[index]);
    }

    /// <summary>Places the mark between the tabs as the pages are between theirs.</summary>
    public void MoveIndicator(float position) => Mark(position, animated: false);

    /// <summary>To be bound to the gestures that turn the pages, before the pages hear of them.</summary>
    public void OnPan(GestureParameters pan)
    {
        _isClickedTab = false;
        if (pan.State != GestureState.Begin)
            return;
        foreach (var view in TabViews)
            view.Object.Active = true;
    }

    /// <summary>Brings the tab towards the middle, unless it can be seen together with its neighbours.</summary>
    public void SnapToCenter(bool animated)
    {
        if (!IsRestoring && !ShouldMove())
        {
            TabBar.TabBarScroll?.Enabled = true;
            OnWriteTabBarPosition?.Invoke(Strip.Position);
            return;
        }

        // The container's edges, seen from where the strip begins when it is not scrolled.
        var parent = Strip.Object.Parent?.Rect ?? Container;
        var corners = Container.WorldCorners();
        var left = (parent.ToLocal(corners[0])?.X ?? 0) - parent.Min.X;
        var right = (parent.ToLocal(corners[2])?.X ?? 0) - parent.Min.X;
        var least = Math.Min(0, right - Strip.Width);
        var tab = OnTabItemPositions?.Invoke() is { } places && places.Count > _newIndex
            ? places[_newIndex]
            : TabBar.Items[_newIndex].Rect.Position;
        var middle = (left + right) / 2 - tab.X;
        var place = Strip.Position with { X = Math.Clamp(middle, least, 0) };
        SetTabBarPosition(place, animated);
        if (!IsRestoring)
            OnWriteTabBarPosition?.Invoke(place);
    }

    /// <summary>The tabs move with the width of the window, and with their words.</summary>
    protected override void LateStep()
    {
        if (TabBar.Items is { Count: > 0 } items && PlaceOn(items, _marked.Position) != _marked.Place)
            MoveIndicator(_marked.Position);
    }

    protected override void DestroyStep()
    {
        PageScroll?.OnPositionChange.RemoveListener(OnPagesMoved);
        PageScroll?.OnPositionChangeEnd.RemoveListener(OnScrollPositionChangeEnd.Raise);
        base.DestroyStep();
    }

    private void ScrollTo(TabBarItem item, bool animated)
    {
        _isClickedTab = true;
        _newIndex = item.Index;
        // A finger on the strip would fight with its way to the new place.
        TabBar.TabBarScroll?.Enabled = !animated;
        if (PageScroll is null)
            Mark(item.Index, animated);
        PageScroll?.MoveToPosition(item.Index, easeIn: false, animated);
        SnapToCenter(animated);
    }

    private void OnPagesMoved(float position)
    {
        MoveIndicator(position);
        UpdateIndex(position);
        OnScrollPositionChange.Raise(position);
    }

    private void Mark(float position, bool animated)
    {
        if (TabBar.Items.Count == 0)
            return;
        _marked = (position, PlaceOn(TabBar.Items, position));
        TabBar.SetIndicatorBy(_marked.Place, animated);
    }

    private static float PlaceOn(IReadOnlyList<TabBarItem> items, float position)
    {
        position = Math.Clamp(position, 0, items.Count - 1);
        var before = (int)position;
        var from = items[before].Rect.Position.X;
        var to = items[Math.Min(before + 1, items.Count - 1)].Rect.Position.X;
        return from + (to - from) * (position - before);
    }

    /// <summary>Selects a tab when a swipe has come to rest on its page.</summary>
    private void UpdateIndex(float position)
    {
        var nearest = (int)MathF.Round(position);
        if (Math.Abs(position - nearest) > Whole)
        {
            _isUpdating = true;
            return;
        }

        if (!_isUpdating)
            return;
        _isUpdating = false;
        _newIndex = nearest;
        if (_isClickedTab)
            return;
        SetTab(nearest);
        SnapToCenter(animated: true);
    }

    private bool ShouldMove()
    {
        var items = TabBar.Items;
        for (var i = Math.Max(0, _newIndex - 1); i <= Math.Min(items.Count - 1, _newIndex + 1); i++)
        {
            if (!items[i].Object.ActiveInTree || !items[i].Rect.IsFullyVisibleFrom(VisibilityContainer ?? Container))
                return true;
        }

        return false;
    }

    private void SetTabBarPosition(Vector2 position, bool animated)
    {
        Stage.Running.Tweens.Kill(Strip);
        if (!animated)
        {
            Strip.Position = position;
            TabBar.TabBarScroll?.Enabled = true;
            return;
        }

        Strip.TweenPosition(position, AnimationTime).Completed(() => TabBar.TabBarScroll?.Enabled = true);
    }
}
