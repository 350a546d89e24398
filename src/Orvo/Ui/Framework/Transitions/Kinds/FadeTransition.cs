using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>Fades the old view out and the new one in.</summary>
public sealed class FadeTransition : BasicTransition
{
    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new FadeAnimator(view, true, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new FadeAnimator(view, false, false);

    private sealed class FadeAnimator(View view, bool isNewView, bool animatesBar) : ITransitionAnimator
    {
        public View View => view;

        public void Begin()
        {
            // The alpha is set right after this, by the first phase.
            view.Visible = true;
            if (isNewView)
                view.ShowOnBar(animatesBar);
        }

        public void Apply(float phase) => view.RenderGroup.Alpha = isNewView ? Eased(phase) : 1 - Eased(phase);

        public void Cancel() => view.Visible = !isNewView;

        public void Finish() => view.Visible = isNewView;
    }
}
