namespace Tirro.Shell;

/// <summary>A page steps back a little, goes up or down by its own height, and steps forward again.</summary>
public sealed class PageTransition : BasicTransition
{
    public enum Direction
    {
        /// <summary>The new page follows from below as the old one leaves over the top.</summary>
        PresentFromTop,

        PresentFromBottom,
    }

    public Direction Way { get; init; } = Direction.PresentFromBottom;

    /// <summary>In per cent of the size.</summary>
    public float Shrink { get; init; } = 5;

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new PageAnimator(view, true, Way, Shrink);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new PageAnimator(view, false, Way, Shrink);
}
