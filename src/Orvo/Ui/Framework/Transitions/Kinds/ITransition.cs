namespace Orvo.UI;

/// <summary>An animated change from one view to another.</summary>
public interface ITransition
{
    ITransitionDriver? Driver(View? view, View? source);

    ITransitionAnimator? PresenterAnimator(View view, View? source);

    ITransitionAnimator? DismissalAnimator(View view, View? target);
}
