namespace Orvo.UI;

/// <summary>Chooses the transition by the previous view. For other views there is no animation.</summary>
public sealed class ComplexTransition : BasicTransition
{
    public sealed record Mapping(View View, BasicTransition Transition);

    public IReadOnlyList<Mapping> Mappings { get; init; } = [];

    public override ITransitionDriver? Driver(View? view, View? source) =>
        Find(source) is { } found ? found.Driver(view, source) : ConfiguredDriver;

    public override ITransitionAnimator? PresenterAnimator(View view, View? source) => Find(source) is { } found
        ? found.PresenterAnimator(view, source)
        : new PseudoTransition.PseudoAnimator(view, true, EnableNavigationBarAnimations);

    // The view that is left is the previous one here.
    public override ITransitionAnimator? DismissalAnimator(View view, View? target) => Find(view) is { } found
        ? found.DismissalAnimator(view, target)
        : new PseudoTransition.PseudoAnimator(view, false, false);

    private BasicTransition? Find(View? previousView) =>
        Mappings.FirstOrDefault(mapping => mapping.View == previousView)?.Transition;
}
