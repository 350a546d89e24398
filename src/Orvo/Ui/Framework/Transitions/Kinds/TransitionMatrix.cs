namespace Orvo.UI;

/// <summary>Chooses a transition by the old and the new view.</summary>
public sealed class TransitionMatrix : BasicTransition
{
    /// <summary>A transition, and the other view for which it is used.</summary>
    public sealed record TransitionMapping(View? View, BasicTransition? Transition);

    /// <summary>The transitions with which a view is shown and hidden.</summary>
    public sealed record ViewMapping(View? View)
    {
        public BasicTransition? DefaultPresentTransition { get; init; }

        /// <summary>The transitions by the previous view, which is null if there was none.</summary>
        public IReadOnlyList<TransitionMapping> PresentFromViews { get; init; } = [];

        public BasicTransition? DefaultDismissTransition { get; init; }

        /// <summary>The transitions by the next view, which is null if none follows.</summary>
        public IReadOnlyList<TransitionMapping> DismissToViews { get; init; } = [];
    }

    public required BasicTransition DefaultPresentTransition { get; init; }

    public required BasicTransition DefaultDismissTransition { get; init; }

    public IReadOnlyList<ViewMapping> ViewMappings { get; init; } = [];

    public BasicTransition FindBestPresenterTransition(View? toView, View? fromView)
    {
        var mapping = ViewMappings.FirstOrDefault(m => m.View == toView);
        return mapping?.PresentFromViews.FirstOrDefault(m => m.View == fromView)?.Transition
            ?? mapping?.DefaultPresentTransition ?? DefaultPresentTransition;
    }

    public BasicTransition FindBestDismissalTransition(View? fromView, View? toView)
    {
        var mapping = ViewMappings.FirstOrDefault(m => m.View == fromView);
        return mapping?.DismissToViews.FirstOrDefault(m => m.View == toView)?.Transition
            ?? mapping?.DefaultDismissTransition ?? DefaultDismissTransition;
    }

    /// <summary>Uses the driver of the new view's transition or, if that is immediate, of the old view's.</summary>
    public override ITransitionDriver? Driver(View? view, View? source)
    {
        var driver = FindBestPresenterTransition(view, source).Driver(view, source);
        return driver is ImmediateTransitionDriver
            ? FindBestDismissalTransition(source, view).Driver(source, view)
            : driver;
    }

    public override ITransitionAnimator? PresenterAnimator(View view, View? source) =>
        FindBestPresenterTransition(view, source).PresenterAnimator(view, source);

    public override ITransitionAnimator? DismissalAnimator(View view, View? target) =>
        FindBestDismissalTransition(view, target).DismissalAnimator(view, target);
}
