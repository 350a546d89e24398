using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>Both views stay where they are, and their contents animate their own parts.</summary>
public sealed class InternalTransition : BasicTransition
{
    public sealed record TransitionVariantMapping(View View, int VariantIndex);

    /// <summary>Views that animate another of their containers than the first.</summary>
    public IReadOnlyList<TransitionVariantMapping> TransitionVariantMappings { get; init; } = [];

    /// <summary>The background of the page that is left travels into the other one.</summary>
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
