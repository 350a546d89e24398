namespace Spare;

/// <summary>Pages in a row or column, which push one another away.</summary>
public sealed class CarouselController : MultiPageController
{
    private bool _isAnimating;

    /// <summary>The direction in which the pages are lined up.</summary>
    [Flags]
    public enum AnimationDirection
    {
        None = 0,
        LeftToRight = 1,
        TopToBottom = 2,
        InvertDirection = 4,
        RightToLeft = LeftToRight | InvertDirection,
        BottomToTop = TopToBottom | InvertDirection,
    }

    public AnimationDirection Transition { get; init; }

    /// <summary>Whether the page with the higher index is animated, which is drawn in front of the other.</summary>
    public bool AnimateUpperPage { get; init; } = true;

    /// <summary>Whether the page with the lower index is animated.</summary>
    public bool AnimateLowerPage { get; init; } = true;

    public Ease TransitionEase { get; init; } = Ease.InOutQuad;

    /// <summary>The duration of an animation in seconds.</summary>
    public float TransitionDuration { get; init; } = 0.5f;

    public override Promise AnimateTransition(int oldIndex, int newIndex, bool animated)
    {
        if (_isAnimating)
            return Promise.Resolved();
        if (animated)
            return AnimatePages(oldIndex, newIndex);
        return newIndex >= 0 && IsAnimated(newIndex, oldIndex) && Pages[newIndex].Get<SimpleAnimator>() is { } animator
            ? RunAnimation(animator.Appear)
            : Promise.Resolved();
    }

    protected override void StartStep()
    {
        foreach (var page in Pages)
        {
            page.Rect.AnchorMin = Vector2.Zero;
            page.Rect.AnchorMax = Vector2.One;
            page.Rect.SizeDelta = Vector2.Zero;
        }
    }

    /// <summary>Moves the old page out and the new one in. If the old one has an animation of its own, only that is
    /// played.</summary>
    private Promise AnimatePages(int oldIndex, int newIndex)
    {
        var old = oldIndex >= 0 ? Pages[oldIndex] : null;
        var oldMoves = old is not null && IsAnimated(oldIndex, newIndex);
        if (oldMoves && old?.Get<SimpleAnimator>() is { } animator)
            return RunAnimation(animator.Disappear);

        Sequence sequence = new(this);
        var exitOffset = GetExitOffset(forward: oldIndex <= newIndex);
        if (newIndex >= 0 && old is not null && old.Get<SimpleAnimator>() is null && IsAnimated(newIndex, oldIndex))
        {
            var rect = Pages[newIndex].Rect;
            var finalPosition = rect.Position;
            // The new page starts at the side opposite to that where the old one leaves.
            rect.Position -= exitOffset;
            sequence.Insert(0, rect.TweenPosition(finalPosition, TransitionDuration).Ease(TransitionEase));
        }

        var oldPosition = old?.Rect.Position ?? Vector2.Zero;
        if (oldMoves && old is not null)
        {
            sequence.Insert(
                0, old.Rect.TweenPosition(oldPosition + exitOffset, TransitionDuration).Ease(TransitionEase));
        }

        return RunAnimation(done =>
        {
            sequence.Killed(done);
            sequence.Completed(() =>
            {
                old?.Rect.Position = oldPosition;
                done();
            });
        });
    }

    private Promise RunAnimation(Action<Action> animate)
    {
        _isAnimating = true;
        Promise done = new();
        animate(() =>
        {
            _isAnimating = false;
            done.TryResolve();
        });
        return done;
    }

    private bool IsAnimated(int index, int other) => index > other ? AnimateUpperPage : AnimateLowerPage;

    /// <summary>Returns the direction in which the old page leaves. The new one comes from the other side.</summary>
    private Vector2 GetExitOffset(bool forward)
    {
        Vector2 exitOffset = new(
            Transition.HasFlag(AnimationDirection.LeftToRight) ? -Rect.Width : 0,
            Transition.HasFlag(AnimationDirection.TopToBottom) ? Rect.Height : 0);
        return forward == Transition.HasFlag(AnimationDirection.InvertDirection) ? -exitOffset : exitOffset;
    }
}
