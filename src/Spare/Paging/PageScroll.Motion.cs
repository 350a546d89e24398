namespace Orvo.UI.Visual;

/// <summary>How the strip moves.</summary>
public sealed partial class PageScroll
{
    private Tween? _pageTween;

    /// <summary>Seconds for each page that a movement leads past.</summary>
    public float AnimationTime { get; init; } = 0.3f;

    /// <summary>The part of that time that a movement which begins slowly takes at least.</summary>
    public float EaseMinimumTime { get; init; } = 0.3f;

    /// <summary>In surface pixels: a finger that was no faster in its last step lets the pages begin slowly.</summary>
    public float SnapInEaseStartingThreshold { get; init; } = 4;

    /// <summary>How far beyond the first and the last page a finger may pull, in pages.</summary>
    public float OverscrollSoftLimit { get; init; } = 0.3f;

    /// <summary>In pages: 1.5 is half-way between the second and the third.</summary>
    public float ActivePosition { get; set; }

    public bool AllowOverScroll { get; set; }

    /// <summary>The last movement began towards the next page.</summary>
    public bool ToLeft { get; set; }

    /// <summary>Nothing moves, and no finger holds the pages.</summary>
    public bool MovementOver { get; private set; } = true;

    public void UpdatePositions()
    {
        PlaceStrip();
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
        var least = easeIn ? EaseMinimumTime : 0;
        var seconds = (least + (1 - least) * Math.Abs(position - ActivePosition)) * AnimationTime;
        _pageTween = this.TweenFloat(() => ActivePosition, Move, position, seconds)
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

    /// <summary>Tells which way a movement goes that is about to begin.</summary>
    public void AdjustDirection(bool toLeft)
    {
        if (MovementOver)
        {
            ToLeft = toLeft;
            MovementOver = false;
        }
    }

    /// <summary>A step of the finger, in surface pixels. Beyond the ends the pages follow it less and less.</summary>
    public void SlowMove(Vector2 delta)
    {
        BeginMovement();
        MovementOver = false;
        _pageTween?.Kill();
        var step = -delta.X / Math.Max(1, WidthOnScreen(PaginationRect));
        ActivePosition += step;
        if (!AllowOverScroll)
        {
            var (limit, last) = (OverscrollSoftLimit, Math.Max(MinPosition, MaxPosition));
            var beyond = step < 0 ? MinPosition - ActivePosition : ActivePosition - last;
            if (limit > 0 && beyond > 0)
                ActivePosition -= step * Math.Min(1, beyond / limit);
            ActivePosition = Math.Clamp(ActivePosition, MinPosition - limit, last + limit);
        }

        UpdatePositions();
    }

    /// <summary>The last step of the finger decides how the movement begins.</summary>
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

    private void PlaceStrip() =>
        PaginationRect.Position = new(-PositionScaler * PaginationRect.Width * ActivePosition, 0);

    private void Move(float position)
    {
        ActivePosition = position;
        UpdatePositions();
    }

    private void MoveToNeighbour(int way)
    {
        AdjustDirection(toLeft: way > 0);
        MoveToPosition(CurrentPage + way, easeIn: true, animated: true);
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
