namespace Orvo.UI;

/// <summary>Follows a finger, and goes on by itself once it is released: onwards from the middle on, else
/// back.</summary>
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
