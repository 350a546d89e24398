namespace Tirro.Browser;

using Orvo.Core;

/// <summary>Brings parts of a list into view. Whoever moves the list meanwhile has the last word.</summary>
public sealed class BrowserScroller : BasicBehaviour
{
    private Tween? _scrolling;
    private float _expectedPosition;

    public required ScrollView ScrollRect { get; init; }

    /// <summary>How far beyond the upper edge a card stands that was brought into view: below 0 it stands under
    /// it.</summary>
    public float Offset { get; set; } = -180;

    public float LandscapeOffset { get; set; } = -60;

    /// <summary>From the top of all that can be scrolled.</summary>
    private float Position
    {
        get => ScrollRect.Content.Position.Y;
        set => ScrollRect.Content.Position = ScrollRect.Content.Position with { Y = value };
    }

    private float MaxPosition => Math.Max(0, ScrollRect.Content.Height - ScrollRect.Viewport.Height);

    public void ScrollToTop() => Position = 0;

    public void ScrollToBottom() => Position = MaxPosition;

    /// <summary>The place is that of the card in the list.</summary>
    public void ScrollToSelection(float place, float duration) =>
        MoveTo(place + (LayoutManager.IsPortrait ? Offset : LandscapeOffset), duration, 0);

    /// <summary>1 is the top, 0 the end.</summary>
    public void ScrollToPos(float position, float duration, float delay) =>
        MoveTo((1 - position) * MaxPosition, duration, delay);

    public void KillScroller()
    {
        _scrolling?.Kill();
        _scrolling = null;
    }

    private void MoveTo(float place, float duration, float delay)
    {
        KillScroller();
        ScrollRect.StopMoving();
        _expectedPosition = Position;
        _scrolling = ScrollRect.TweenFloat(() => Position, Follow, Math.Clamp(place, 0, MaxPosition), duration)
            .Ease(Ease.InOutSine).After(delay);
    }

    private void Follow(float place)
    {
        if (Math.Abs(Position - _expectedPosition) > 1)
            KillScroller();
        else
            Position = _expectedPosition = place;
    }
}
