namespace Tirro.Browser;

using Orvo.Core;

/// <summary>Brings parts of a list into view. Whoever moves the list meanwhile has the last word.</summary>
public sealed class BrowserScroller : BasicBehaviour
{
    private Tween? _motion;
    private float _expected;

    public required ScrollView ScrollRect { get; init; }

    /// <summary>How far beyond the upper edge a card stands that was brought into view: below 0 it stands under
    /// it.</summary>
    public float Offset { get; set; } = -180;

    public float LandscapeOffset { get; set; } = -60;

    /// <summary>From the top of all that can be scrolled.</summary>
    private float Place
    {
        get => ScrollRect.Content.Position.Y;
        set => ScrollRect.Content.Position = ScrollRect.Content.Position with { Y = value };
    }

    private float Max => Math.Max(0, ScrollRect.Content.Height - ScrollRect.Viewport.Height);

    public void ScrollToTop() => Place = 0;

    public void ScrollToBottom() => Place = Max;

    /// <summary>The place is that of the card in the list.</summary>
    public void ScrollToSelection(float place, float duration) =>
        MoveTo(place + (LayoutManager.IsPortrait ? Offset : LandscapeOffset), duration, 0);

    /// <summary>1 is the top, 0 the end.</summary>
    public void ScrollToPos(float position, float duration, float delay) =>
        MoveTo((1 - position) * Max, duration, delay);

    public void KillScroller()
    {
        _motion?.Kill();
        _motion = null;
    }

    private void MoveTo(float place, float duration, float delay)
    {
        KillScroller();
        ScrollRect.StopMoving();
        _expected = Place;
        _motion = ScrollRect.TweenFloat(() => Place, Follow, Math.Clamp(place, 0, Max), duration)
            .Ease(Ease.InOutSine).After(delay);
    }

    private void Follow(float place)
    {
        if (Math.Abs(Place - _expected) > 1)
            KillScroller();
        else
            Place = _expected = place;
    }
}
