namespace Orvo.UI;

/// <summary>The state of a transition, which runs forwards (Transition), or back to its beginning
/// (Canceling).</summary>
public enum TransitionState
{
    None,
    Transition,
    Canceling,
    Canceled,
    Completed,
}
