namespace Orvo.UI;

public enum TransitionState
{
    None,
    Transition,
    Canceling,
    Canceled,
    Completed,
}
