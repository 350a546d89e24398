namespace Tirro.Shell;

/// A page steps back a little, goes up or down by its own height, and steps forward again.
public sealed class PageTransition : BasicTransition
{
    public enum Direction
    {
        /// The new page follows from below as the old one leaves over the top.
        PresentFromTop,

        PresentFromBottom,
    }

    public Direction Way { get; init; } = Direction.PresentFromBottom;

    /// In per cent of the size.
    public float Shrink { get; init; } = 5;

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new PageAnimator(view, true, Way, Shrink);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new PageAnimator(view, false, Way, Shrink);
}
