using Orvo.UI.Visual;

namespace Orvo.UI;

/// One view fades away while the other comes.
public sealed class FadeTransition : BasicTransition
{
    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new FadeAnimator(view, true, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new FadeAnimator(view, false, false);

    private sealed class FadeAnimator(View view, bool present, bool animateBar) : ITransitionAnimator
    {
        public View View => view;

        /// A view that comes takes its first, invisible picture from the phase that follows at once.
        public void Begin()
        {
            view.Visible = true;
            if (present)
                view.ShowOnBar(animateBar);
        }

        public void Apply(float phase) => view.RenderGroup.Alpha = present ? Eased(phase) : 1 - Eased(phase);

        /// What was to go away is there again.
        public void Cancel() => view.Visible = !present;

        public void Finish() => view.Visible = present;
    }
}
