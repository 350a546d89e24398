namespace Orvo.UI.Visual;

/// <summary>Changes pages by the gestures of a gesture area. One pan changes at most one page.</summary>
public sealed class PageScrollGestureMapper : BasicBehaviour
{
    private int? _initialPage;
    private bool _blockSwipe;

    public required PageScroll PageScroll { get; init; }

    /// <summary>The speed of a swipe in surface pixels per second.</summary>
    public int SwipeVelocity { get; init; } = 400;

    /// <summary>The part of the width by which a slow drag changes the page.</summary>
    public float ContentPanThreshold { get; init; } = 0.3f;

    public void HorizontalPan(GestureParameters pan)
    {
        if (pan.State == GestureState.End)
        {
            EndPan(pan);
            return;
        }

        _initialPage ??= PageScroll.CurrentPageIndex;
        PageScroll.SlowMove(pan.Delta with { Y = 0 });
        // The pan has changed the page already.
        _blockSwipe |= PageScroll.CurrentPageIndex != _initialPage;
    }

    public void SwipeFailed(GestureParameters swipe)
    {
        PageScroll.SnapToNearest(swipe.Delta with { Y = 0 });
        ResetPageAndSwipe();
    }

    public void ResetPageAndSwipe()
    {
        _initialPage = null;
        _blockSwipe = false;
    }

    private void EndPan(GestureParameters pan)
    {
        var minDistance = PageScroll.ContentWidth * ContentPanThreshold;
        var distance = pan.Distance.X;
        var velocity = pan.Velocity.X;
        // SwipeVelocity may be 0, so the direction is tested as well.
        if (!_blockSwipe && (distance > minDistance || (velocity > 0 && velocity >= SwipeVelocity)))
            PageScroll.MoveToPrevious();
        else if (!_blockSwipe && (-distance > minDistance || (velocity < 0 && -velocity >= SwipeVelocity)))
            PageScroll.MoveToNext();
        else
            PageScroll.SnapToNearest(pan.Delta with { Y = 0 });
        ResetPageAndSwipe();
    }
}
