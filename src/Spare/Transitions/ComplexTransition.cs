namespace Orvo.UI;

/// <summary>Chooses the transition by the view that is left. Views without a mapping are left without an
/// animation.</summary>
public sealed class ComplexTransition : BasicTransition
{
    /// <summary>The transition with which a view is left.</summary>
    public sealed record Mapping(View View, BasicTransition Transition);

    public IReadOnlyList<Mapping> Mappings { get; init; } = [];

    public override ITransitionDriver? Driver(View? view, View? source) =>
        FindTransition(source) is { } found ? found.Driver(view, source) : ConfiguredDriver;

    public override ITransitionAnimator? PresenterAnimator(View view, View? source) =>
        FindTransition(source) is { } found
            ? found.PresenterAnimator(view, source)
            : new PseudoTransition.PseudoAnimator(view, true, EnableNavigationBarAnimations);

    // Here the view that is left is the first parameter.
    public override ITransitionAnimator? DismissalAnimator(View view, View? target) =>
        FindTransition(view) is { } found
            ? found.DismissalAnimator(view, target)
            : new PseudoTransition.PseudoAnimator(view, false, false);

    private BasicTransition? FindTransition(View? previousView) =>
        Mappings.FirstOrDefault(mapping => mapping.View == previousView)?.Transition;
}
