namespace Orvo.UI;

/// <summary>Lets a transition follow a drag. If the drag ends in the second half, the transition completes; otherwise
/// it runs back.</summary>
public sealed class ContinuousTransitionDriver : TimedTransitionDriver
{
    public override void Begin()
    {
        LinearPhase = 0;
        State = TransitionState.Transition;
    }

    /// <summary>Sets the progress while the drag goes on.</summary>
    public void Continue(float phase) => LinearPhase = phase;

    public void Release()
    {
        if (LinearPhase < 0.5f)
            State = TransitionState.Canceling;
        StartTimer();
    }

    /// <summary>Completes the transition, however far the drag has come.</summary>
    public void Finish() => StartTimer();
}
