namespace Spare;

/// <summary>A transition in which the page shrinks a little, moves up or down by its own height, and grows
/// back.</summary>
public sealed class PageTransition : BasicTransition
{
    /// <summary>Whether the pages move up or down.</summary>
    public enum Direction
    {
        /// <summary>The new page comes from below while the old one leaves at the top.</summary>
        PresentFromTop,

        /// <summary>The new page comes from above while the old one leaves at the bottom.</summary>
        PresentFromBottom,
    }

    public Direction SlideDirection { get; init; } = Direction.PresentFromBottom;

    /// <summary>How much the page shrinks, in percent.</summary>
    public float Shrink { get; init; } = 5;

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new PageAnimator(view, true, SlideDirection, Shrink);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new PageAnimator(view, false, SlideDirection, Shrink);
}
