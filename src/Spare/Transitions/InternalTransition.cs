using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A transition in which both views stay in place, and animate parts of their content.</summary>
public sealed class InternalTransition : BasicTransition
{
    /// <summary>A view, and the index of the container that it animates.</summary>
    public sealed record TransitionVariantMapping(View View, int VariantIndex);

    /// <summary>The views that animate another container than their first.</summary>
    public IReadOnlyList<TransitionVariantMapping> TransitionVariantMappings { get; init; } = [];

    /// <summary>Whether the background moves from the old page to the new one.</summary>
    public bool UseBackgroundAnimator { get; init; } = true;

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new AssistantAnimator(view, source, true, VariantOf(view), EnableNavigationBarAnimations, BackgroundOf(view));

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new AssistantAnimator(view, target, false, VariantOf(view), false, BackgroundOf(view));

    private int VariantOf(View view) =>
        TransitionVariantMappings.FirstOrDefault(mapping => mapping.View == view)?.VariantIndex ?? 0;

    private BackgroundImageAnimatorContext? BackgroundOf(View view) =>
        UseBackgroundAnimator ? view.Object.Get<BackgroundImageAnimatorContext>() : null;

    private sealed class AssistantAnimator(
        View view, View? other, bool present, int variant, bool animateBar, BackgroundImageAnimatorContext? background)
        : ITransitionAnimator
    {
        private readonly ViewContentAnimator? _content =
            (view as IFacadeView)?.ConcreteTypeContent?.Object.Get<ViewContentAnimator>();

        public View View => view;

        public void Begin()
        {
            view.Visible = true;
            if (_content is not null)
            {
                _content.IsPresenting = present;
                _content.TransitionIndex = variant;
                _content.Begin();
            }

            // The background moves to the other view when this one is left, and back when it returns.
            if (present)
                background?.Animator.Disappear(animated: true);
            else if (background?.CurrentBackground is { } picture && other is not null)
                background.Animator.Appear(picture, background.CurrentTypeConfigs, other.Rect, background.Image);
            if (present)
                view.ShowOnBar(animateBar);
        }

        public void Apply(float phase) => _content?.Apply(phase);

        public void Cancel() => view.Visible = !present;

        public void Finish() => view.Visible = present;
    }
}
