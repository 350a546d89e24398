using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>A transition without an animation.</summary>
public sealed class PseudoTransition : BasicTransition
{
    public override ITransitionDriver Driver(View? view, View? source) => new ImmediateTransitionDriver();

    public override ITransitionAnimator PresenterAnimator(View view, View? source) =>
        new PseudoAnimator(view, true, EnableNavigationBarAnimations);

    public override ITransitionAnimator DismissalAnimator(View view, View? target) =>
        new PseudoAnimator(view, false, false);

    /// <summary>Shows or hides a view at once.</summary>
    internal sealed class PseudoAnimator(View view, bool present, bool animateBar) : ITransitionAnimator
    {
        public View View => view;

        public void Begin()
        {
            if (!present)
                return;
            view.Visible = true;
            view.ShowOnBar(animateBar);
        }

        public void Apply(float phase) { }

        public void Cancel()
        {
            if (present)
                view.Visible = false;
        }

        public void Finish()
        {
            if (!present)
                view.Visible = false;
        }
    }
}
