namespace Engine;

public enum StepOrder
{
    First,
    Normal,
    Last,
}

/// A component that lives with the frames. Start runs once, in the first frame after its first enable step.
public abstract class Behaviour : Component
{
    internal bool Started { get; set; }

    /// Tells one stay in the frame's lists from the next.
    internal int Stay { get; set; }

    /// A few behaviours run before or after all others in every step.
    protected internal virtual StepOrder Order => StepOrder.Normal;

    /// Runs the steps up to their first wait inside this call, and goes on with the frames.
    /// Ends when the object is deactivated or destroyed, not when this component is disabled.
    public Routine StartRoutine(IEnumerator<Wait> steps) => Stage.Running.Routines.Start(this, steps);

    public void StopAllRoutines() => Stage.Current?.Routines.StopAll(this);

    protected internal virtual void StartStep() { }

    protected internal virtual void FixedStep() { }

    protected internal virtual void UpdateStep() { }

    protected internal virtual void LateStep() { }

    /// The application went to the background, or came back.
    protected internal virtual void PauseStep(bool paused) { }

    protected internal virtual void FocusStep(bool focused) { }

    protected internal virtual void QuitStep() { }

    internal void EnterFrames() => Stage.Current?.Steps.Enter(this);

    internal void LeaveFrames() => Stay++;
}
