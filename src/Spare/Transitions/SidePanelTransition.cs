namespace Tirro.Shell;

/// <summary>The main panel slides aside and shows the side panel below it; a strip of it stays at the edge.</summary>
public sealed class SidePanelTransition : BasicTransition
{
    public enum Direction
    {
        PresentFromLeft,
        PresentFromRight,
        DismissToLeft,
        DismissToRight,
    }

    public Direction Way { get; init; } = Direction.PresentFromRight;

    public required SidePanelTransitionContext Context { get; init; }

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new SidePanelAnimator(view, true, Way, Context, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new SidePanelAnimator(view, false, Way, Context, false);
}
