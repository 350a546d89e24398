/*
 * Moves LinearPhase a little each frame in a coroutine, up while State is Transition and down
 * while it is Canceling, until it reaches 1 or 0. Begin starts the routine, Cancel only changes
 * State, and subclasses can set the phase themselves and call StartTimer later.
 */
namespace Orvo.UI;

/// <summary>Runs a transition in a fixed time, and back if it is cancelled.</summary>
public class TimedTransitionDriver : BasicTransitionDriver
{
    public const float DefaultTransitionDuration = 0.25f;

    private Routine? _timer;

    /// <summary>The duration in seconds.</summary>
    public float Duration { get; set; } = DefaultTransitionDuration;

    public override float Phase => LinearPhase;

    protected float LinearPhase { get; set; }

    public override void Begin()
    {
        LinearPhase = 0;
        State = TransitionState.Transition;
        StartTimer();
    }

    /// <summary>
    /// The running routine sees the new state at its next step and counts down from the phase
    /// reached, so cancelling at 0.6 takes 0.6 of Duration.
    /// </summary>
    public override void Cancel() => State = TransitionState.Canceling;

    /// <summary>Starts the timer, which also runs while the driver's object is inactive.</summary>
    protected void StartTimer()
    {
        // Two routines at once would advance the phase twice per frame.
        _timer?.Stop();
        _timer = CoroutineHost.StartCoroutine(Run());
    }

    private IEnumerator<Wait> Run()
    {
        while (true)
        {
            // A frame of 0.05 s with a duration of 0.25 s adds 0.2. A duration of zero or less
            // finishes in one step.
            var step = Duration > 0 ? Stage.Running.Clock.Delta / Duration : 1;
            if (State == TransitionState.Transition)
                LinearPhase = Math.Min(LinearPhase + step, 1);
            else if (State == TransitionState.Canceling)
                LinearPhase = Math.Max(LinearPhase - step, 0);
            if (State == TransitionState.Transition && LinearPhase >= 1)
                State = TransitionState.Completed;
            else if (State == TransitionState.Canceling && LinearPhase <= 0)
                State = TransitionState.Canceled;
            if (State is TransitionState.Completed or TransitionState.Canceled)
                yield break;
            yield return Wait.NextFrame;
        }
    }
}
