namespace Spare;

/// <summary>A transition in which the main panel slides aside, and uncovers the side panel behind it. A strip of the
/// main panel stays visible.</summary>
public sealed class SidePanelTransition : BasicTransition
{
    /// <summary>At which side the main panel moves, and whether it moves when its view appears or when it disappears.
    /// The other change isn't animated.</summary>
    public enum Direction
    {
        PresentFromLeft,
        PresentFromRight,
        DismissToLeft,
        DismissToRight,
    }

    public Direction SlideDirection { get; init; } = Direction.PresentFromRight;

    public required SidePanelTransitionContext Context { get; init; }

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new SidePanelAnimator(view, true, SlideDirection, Context, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new SidePanelAnimator(view, false, SlideDirection, Context, false);
}
