using Orvo.Core.Extensions;

namespace Orvo.UI.Visual;

/// <summary>A controller for tab bars that are wider than the screen. The strip scrolls so that the selected tab is
/// centred where possible, and the indicator follows the drag that changes the pages.</summary>
public sealed class ScrollableTabBarController : TabBarController
{
    private const float PositionTolerance = 0.0001f;

    private int _targetIndex;
    private bool _arePagesMoving;
    private bool _wasTabClicked;
    private bool _isConnected;

    /// <summary>The indicator's last position: in tabs (1.5 is between the second and the third), and in units on the
    /// strip.</summary>
    private (float Position, float StripX) _indicator;

    public required RectNode Container { get; init; }

    /// <summary>The area in which a tab counts as fully visible, by default the container.</summary>
    public RectNode? VisibilityContainer { get; init; }

    /// <summary>The duration of scrolling the strip in seconds.</summary>
    public float AnimationTime { get; init; } = 0.25f;

    /// <summary>Raised after each selection, when the events of the base class were raised.</summary>
    public EngineEventWithTabBarItem OnScrollTabItemSelected { get; init; } = new();

    public EngineEventWithFloat OnScrollPositionChange { get; init; } = new();

    public EngineEventWithFloat OnScrollPositionChangeEnd { get; init; } = new();

    /// <summary>Returns the positions of the tabs, for pages that haven't laid them out yet.</summary>
    public Func<IReadOnlyList<Vector2>>? OnTabItemPositions { get; set; }

    /// <summary>Called with the position of the strip, which the page can restore later.</summary>
    public Action<Vector2>? OnWriteTabBarPosition { get; set; }

    /// <summary>Whether the page is restoring the strip's position, which then isn't reported.</summary>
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

    /// <summary>Shows the tab's page, and scrolls to the tab with as much of its neighbours as fits.</summary>
    public void ScrollTo(TabBarItem item) => ScrollTo(item, animated: true);

    public void ScrollToImmediate(TabBarItem item) => ScrollTo(item, animated: false);

    public void SetTabImmediate(int index)
    {
        SetTab(index);
        ScrollToImmediate(TabBar.Items[index]);
    }

    /// <summary>Moves the indicator to the same position between the tabs as the pages have.</summary>
    public void MoveIndicator(float position) => SetIndicator(position, animated: false);

    /// <summary>Call this for each drag of the pages, before the pages handle it.</summary>
    public void OnPan(GestureParameters pan)
    {
        _wasTabClicked = false;
        if (pan.State != GestureState.Begin)
            return;
        foreach (var view in TabViews)
            view.Object.Active = true;
    }

    /// <summary>Centres the tab, unless it is visible together with its neighbours.</summary>
    public void SnapToCenter(bool animated)
    {
        if (!IsRestoring && !ShouldMove())
        {
            TabBar.TabBarScroll?.Enabled = true;
            OnWriteTabBarPosition?.Invoke(Strip.Position);
            return;
        }

        // The container's edges, relative to the start of the unscrolled strip.
        var parent = Strip.Object.Parent?.Rect ?? Container;
        var corners = Container.WorldCorners();
        var left = (parent.ToLocal(corners[0])?.X ?? 0) - parent.Min.X;
        var right = (parent.ToLocal(corners[2])?.X ?? 0) - parent.Min.X;
        var minX = Math.Min(0, right - Strip.Width);
        var tab = OnTabItemPositions?.Invoke() is { } tabPositions && tabPositions.Count > _targetIndex
            ? tabPositions[_targetIndex]
            : TabBar.Items[_targetIndex].Rect.Position;
        var centredX = (left + right) / 2 - tab.X;
        var position = Strip.Position with { X = Math.Clamp(centredX, minX, 0) };
        SetTabBarPosition(position, animated);
        if (!IsRestoring)
            OnWriteTabBarPosition?.Invoke(position);
    }

    /// <summary>Updates the indicator, because the tabs move when the window's width or their texts change.</summary>
    protected override void LateStep()
    {
        if (TabBar.Items is { Count: > 0 } items && GetStripPosition(items, _indicator.Position) != _indicator.StripX)
            MoveIndicator(_indicator.Position);
    }

    protected override void DestroyStep()
    {
        PageScroll?.OnPositionChange.RemoveListener(OnPagesMoved);
        PageScroll?.OnPositionChangeEnd.RemoveListener(OnScrollPositionChangeEnd.Raise);
        base.DestroyStep();
    }

    private void ScrollTo(TabBarItem item, bool animated)
    {
        _wasTabClicked = true;
        _targetIndex = item.Index;
        // Dragging the strip would disturb its animation.
        TabBar.TabBarScroll?.Enabled = !animated;
        if (PageScroll is null)
            SetIndicator(item.Index, animated);
        PageScroll?.MoveToPosition(item.Index, easeIn: false, animated);
        SnapToCenter(animated);
    }

    private void OnPagesMoved(float position)
    {
        MoveIndicator(position);
        UpdateIndex(position);
        OnScrollPositionChange.Raise(position);
    }

    private void SetIndicator(float position, bool animated)
    {
        if (TabBar.Items.Count == 0)
            return;
        _indicator = (position, GetStripPosition(TabBar.Items, position));
        TabBar.SetIndicatorBy(_indicator.StripX, animated);
    }

    private static float GetStripPosition(IReadOnlyList<TabBarItem> items, float position)
    {
        position = Math.Clamp(position, 0, items.Count - 1);
        var firstIndex = (int)position;
        var from = items[firstIndex].Rect.Position.X;
        var to = items[Math.Min(firstIndex + 1, items.Count - 1)].Rect.Position.X;
        return from + (to - from) * (position - firstIndex);
    }

    /// <summary>Selects a tab when the pages have stopped at its page.</summary>
    private void UpdateIndex(float position)
    {
        var nearest = (int)MathF.Round(position);
        if (Math.Abs(position - nearest) > PositionTolerance)
        {
            _arePagesMoving = true;
            return;
        }

        if (!_arePagesMoving)
            return;
        _arePagesMoving = false;
        _targetIndex = nearest;
        if (_wasTabClicked)
            return;
        SetTab(nearest);
        SnapToCenter(animated: true);
    }

    /// <summary>Whether the selected tab or one of its neighbours isn't fully visible.</summary>
    private bool ShouldMove()
    {
        var items = TabBar.Items;
        for (var i = Math.Max(0, _targetIndex - 1); i <= Math.Min(items.Count - 1, _targetIndex + 1); i++)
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
