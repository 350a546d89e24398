namespace Tirro.Shell;

/// <summary>Scrolls a list with an animation, which stops as soon as anything else moves the list.</summary>
public sealed class BrowserScroller : BasicBehaviour
{
    private Tween? _scrolling;
    private float _expectedPosition;

    public required ScrollView ScrollRect { get; init; }

    /// <summary>Added to a card's position when the view scrolls there, in logical pixels. With -180 the card stands
    /// 180 below the upper edge of the view.</summary>
    public float Offset { get; set; } = -180;

    /// <summary><see cref="Offset"/> on wide screens.</summary>
    public float LandscapeOffset { get; set; } = -60;

    /// <summary>The scroll offset from the top.</summary>
    private float Position
    {
        get => ScrollRect.Content.Position.Y;
        set => ScrollRect.Content.Position = ScrollRect.Content.Position with { Y = value };
    }

    private float MaxPosition => Math.Max(0, ScrollRect.Content.Height - ScrollRect.Viewport.Height);

    public void ScrollToTop() => Position = 0;

    public void ScrollToBottom() => Position = MaxPosition;

    /// <summary>Scrolls to a card by its offset in the list.</summary>
    public void ScrollToSelection(float cardOffset, float duration) =>
        ScrollTo(cardOffset + (LayoutManager.IsPortrait ? Offset : LandscapeOffset), duration, 0);

    /// <summary>Scrolls to a position from 1, the top, to 0, the end.</summary>
    public void ScrollToPos(float position, float duration, float delay) =>
        ScrollTo((1 - position) * MaxPosition, duration, delay);

    public void KillScroller()
    {
        _scrolling?.Kill();
        _scrolling = null;
    }

    private void ScrollTo(float position, float duration, float delay)
    {
        KillScroller();
        ScrollRect.StopMoving();
        _expectedPosition = Position;
        _scrolling = ScrollRect.TweenFloat(
            () => Position, SetAnimatedPosition, Math.Clamp(position, 0, MaxPosition), duration)
            .Ease(Ease.InOutSine).After(delay);
    }

    /// <summary>Moves the list one step, or stops if anything else has moved it since the last step.</summary>
    private void SetAnimatedPosition(float position)
    {
        if (Math.Abs(Position - _expectedPosition) > 1)
            KillScroller();
        else
            Position = _expectedPosition = position;
    }
}
