using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>Fades one view out and the other in.</summary>
public sealed class FadeTransition : BasicTransition
{
    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new FadeAnimator(view, true, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new FadeAnimator(view, false, false);

    private sealed class FadeAnimator(View view, bool present, bool animateBar) : ITransitionAnimator
    {
        public View View => view;

        /// <summary>Makes the view visible. Its alpha is set right after by the first phase.</summary>
        public void Begin()
        {
            view.Visible = true;
            if (present)
                view.ShowOnBar(animateBar);
        }

        public void Apply(float phase) => view.RenderGroup.Alpha = present ? Eased(phase) : 1 - Eased(phase);

        /// <summary>Restores the state from before the transition.</summary>
        public void Cancel() => view.Visible = !present;

        public void Finish() => view.Visible = present;
    }
}
