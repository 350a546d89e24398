namespace Orvo.UI;

/// <summary>An animated change from one view to another.</summary>
public interface ITransition
{
    /// <summary>Returns the driver, which controls the progress when the view replaces the source. Null if the
    /// transition has none of its own.</summary>
    ITransitionDriver? Driver(View? view, View? source);

    /// <summary>Returns the animator that shows the view.</summary>
    ITransitionAnimator? PresenterAnimator(View view, View? source);

    /// <summary>Returns the animator that hides the view, when the target replaces it.</summary>
    ITransitionAnimator? DismissalAnimator(View view, View? target);
}
