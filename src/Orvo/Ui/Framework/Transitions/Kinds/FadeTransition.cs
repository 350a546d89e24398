using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>One view fades away while the other comes.</summary>
public sealed class FadeTransition : BasicTransition
{
    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new FadeAnimator(view, true, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new FadeAnimator(view, false, false);

    private sealed class FadeAnimator(View view, bool present, bool animateBar) : ITransitionAnimator
    {
        public View View => view;

        /// <summary>A view that comes takes its first, invisible picture from the phase that follows at once.</summary>
        public void Begin()
        {
            view.Visible = true;
            if (present)
                view.ShowOnBar(animateBar);
        }

        public void Apply(float phase) => view.RenderGroup.Alpha = present ? Eased(phase) : 1 - Eased(phase);

        /// <summary>What was to go away is there again.</summary>
        public void Cancel() => view.Visible = !present;

        public void Finish() => view.Visible = present;
    }
}
