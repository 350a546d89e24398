namespace Orvo.UI;

/// <summary>Follows a drag. When it is released, the transition completes from the middle on, or else
/// returns.</summary>
public sealed class ContinuousTransitionDriver : TimedTransitionDriver
{
    public override void Begin()
    {
        LinearPhase = 0;
        State = TransitionState.Transition;
    }

    public void Continue(float phase) => LinearPhase = phase;

    public void Release()
    {
        if (LinearPhase < 0.5f)
            State = TransitionState.Canceling;
        StartTimer();
    }

    public void Finish() => StartTimer();
}
