namespace Orvo.UI;

public abstract class BasicTransition : BasicBehaviour, ITransition
{
    public BasicTransitionDriver? ConfiguredDriver { get; init; }

    /// <summary>Whether the title bar of a view that comes changes before one's eyes.</summary>
    public bool EnableNavigationBarAnimations { get; init; } = true;

    /// <summary>Flat at both ends, the middle in the middle.</summary>
    public static float EaseInEaseOut(float t) => t * t / (2 * (t * t - t) + 1);

    public virtual ITransitionDriver? Driver(View? view, View? source) => ConfiguredDriver;

    public abstract ITransitionAnimator? PresenterAnimator(View view, View? source);

    public abstract ITransitionAnimator? DismissalAnimator(View view, View? target);

    protected static float Eased(float phase) => Math.Clamp(EaseInEaseOut(phase), 0, 1);
}
