/*
 * Jumps straight to either end of a transition, without a timer: Begin leaves phase 1 and
 * Completed, Cancel phase 0 and Canceled.
 */
namespace Orvo.UI;

/// <summary>Completes a transition at once.</summary>
public sealed class ImmediateTransitionDriver : ITransitionDriver
{
    public TransitionState State { get; private set; }

    public float Phase { get; private set; }

    public void Begin()
    {
        Phase = 1;
        State = TransitionState.Completed;
    }

    public void Cancel()
    {
        Phase = 0;
        State = TransitionState.Canceled;
    }
}
