namespace Orvo.UI;

/// <summary>The base of transitions from one view to another.</summary>
public abstract class BasicTransition : BasicBehaviour, ITransition
{
    public BasicTransitionDriver? ConfiguredDriver { get; init; }

    /// <summary>Whether the title bar's change to the new view is animated.</summary>
    public bool EnableNavigationBarAnimations { get; init; } = true;

    /// <summary>An easing function that starts and ends slowly.</summary>
    public static float EaseInEaseOut(float t) => t * t / (2 * (t * t - t) + 1);

    public virtual ITransitionDriver? Driver(View? view, View? source) => ConfiguredDriver;

    public abstract ITransitionAnimator? PresenterAnimator(View view, View? source);

    public abstract ITransitionAnimator? DismissalAnimator(View view, View? target);

    protected static float Eased(float phase) => Math.Clamp(EaseInEaseOut(phase), 0, 1);
}
