namespace Orvo.UI.Visual;

/// <summary>Turns what a gesture area reports into turning pages. One pan turns at most one page.</summary>
public sealed class PageScrollGestureMapper : BasicBehaviour
{
    private int? _initialPage;
    private bool _blockSwipe;

    public required PageScroll PageScroll { get; init; }

    /// <summary>Surface pixels a second that count as a swipe.</summary>
    public int SwipeVelocity { get; init; } = 400;

    /// <summary>The part of the width that a slow finger has to go for another page.</summary>
    public float ContentPanThreshold { get; init; } = 0.3f;

    public void HorizontalPan(GestureParameters pan)
    {
        if (pan.State == GestureState.End)
        {
            End(pan);
            return;
        }

        _initialPage ??= PageScroll.CurrentPageIndex;
        PageScroll.SlowMove(pan.Delta with { Y = 0 });
        // The finger has turned the page already.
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

    private void End(GestureParameters pan)
    {
        var far = PageScroll.ContentWidth * ContentPanThreshold;
        var (distance, velocity) = (pan.Distance.X, pan.Velocity.X);
        if (!_blockSwipe && (distance > far || velocity > 0 && velocity >= SwipeVelocity))
            PageScroll.MoveToPrevious();
        else if (!_blockSwipe && (-distance > far || velocity < 0 && -velocity >= SwipeVelocity))
            PageScroll.MoveToNext();
        else
            PageScroll.SnapToNearest(pan.Delta with { Y = 0 });
        ResetPageAndSwipe();
    }
}
