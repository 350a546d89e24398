namespace Orvo.UI.Visual;

// The position of the pages, and how it changes.
public sealed partial class PageScroll
{
    private Tween? _pageTween;

    /// <summary>The duration per page in seconds.</summary>
    public float AnimationTime { get; init; } = 0.3f;

    /// <summary>The minimum duration of a movement with a slow start, relative to <see
    /// cref="AnimationTime"/>.</summary>
    public float EaseMinimumTime { get; init; } = 0.3f;

    /// <summary>If the last step of a drag wasn't longer than this, in surface pixels, the movement has a slow
    /// start.</summary>
    public float SnapInEaseStartingThreshold { get; init; } = 4;

    /// <summary>How far the pages can be dragged past their ends, in pages.</summary>
    public float OverscrollSoftLimit { get; init; } = 0.3f;

    /// <summary>The position in pages: 1.5 is half-way between the second and the third.</summary>
    public float ActivePosition { get; set; }

    public bool AllowOverScroll { get; set; }

    /// <summary>Whether the last movement began towards the next page.</summary>
    public bool ToLeft { get; set; }

    /// <summary>Whether the pages neither move nor are dragged.</summary>
    public bool MovementOver { get; private set; } = true;

    public void UpdatePositions()
    {
        ApplyActivePosition();
        CurrentPage = NearestPage();
        OnPositionChange.Raise(ActivePosition);
    }

    public void MoveToPosition(float position, bool easeIn, bool animated, Action? complete = null)
    {
        BeginMovement();
        _pageTween?.Kill();
        if (!AllowOverScroll)
            position = Math.Clamp(position, MinPosition, Math.Max(MinPosition, MaxPosition));
        if (!animated)
        {
            ActivePosition = position;
            UpdatePositions();
            EndMovement();
            return;
        }

        MovementOver = false;
        var minTime = easeIn ? EaseMinimumTime : 0;
        var seconds = (minTime + (1 - minTime) * Math.Abs(position - ActivePosition)) * AnimationTime;
        _pageTween = this.TweenFloat(() => ActivePosition, SetPosition, position, seconds)
            .Ease(easeIn ? Ease.InOutQuad : Ease.OutQuad)
            .Completed(() =>
            {
                MovementOver = true;
                complete?.Invoke();
                OnPositionChangeEnd.Raise(ActivePosition);
            });
    }

    public void MoveToNext() => MoveToNeighbour(1);

    public void MoveToPrevious() => MoveToNeighbour(-1);

    /// <summary>Sets the direction of the next movement.</summary>
    public void AdjustDirection(bool toLeft)
    {
        if (MovementOver)
        {
            ToLeft = toLeft;
            MovementOver = false;
        }
    }

    /// <summary>Moves the pages by a step of a drag, in surface pixels. Past their ends they follow less and
    /// less.</summary>
    public void SlowMove(Vector2 delta)
    {
        BeginMovement();
        MovementOver = false;
        _pageTween?.Kill();
        var step = -delta.X / Math.Max(1, WidthOnScreen(PaginationRect));
        ActivePosition += step;
        if (!AllowOverScroll)
        {
            var limit = OverscrollSoftLimit;
            var last = Math.Max(MinPosition, MaxPosition);
            var overscroll = step < 0 ? MinPosition - ActivePosition : ActivePosition - last;
            if (limit > 0 && overscroll > 0)
                ActivePosition -= step * Math.Min(1, overscroll / limit);
            ActivePosition = Math.Clamp(ActivePosition, MinPosition - limit, last + limit);
        }

        UpdatePositions();
    }

    /// <summary>Moves to the nearest page. The last step of the drag decides how the movement starts.</summary>
    public void SnapToNearest(Vector2 delta)
    {
        CurrentPage = NearestPage();
        MoveToPosition(CurrentPage, easeIn: delta.Length() <= SnapInEaseStartingThreshold, animated: true);
    }

    protected override void DestroyStep()
    {
        _pageTween?.Kill();
        base.DestroyStep();
    }

    private int NearestPage() => (int)MathF.Round(ActivePosition);

    private void ApplyActivePosition() =>
        PaginationRect.Position = new(-PositionScaler * PaginationRect.Width * ActivePosition, 0);

    private void SetPosition(float position)
    {
        ActivePosition = position;
        UpdatePositions();
    }

    private void MoveToNeighbour(int step)
    {
        AdjustDirection(toLeft: step > 0);
        MoveToPosition(CurrentPage + step, easeIn: true, animated: true);
    }

    private void BeginMovement()
    {
        if (MovementOver)
            OnPositionChangeBegin.Raise(ActivePosition);
    }

    private void EndMovement()
    {
        MovementOver = true;
        OnPositionChangeEnd.Raise(ActivePosition);
    }
}
