namespace Engine;

public enum StepOrder
{
    First,
    Normal,
    Last,
}

/// <summary>A component that lives with the frames. Start runs once, in the first frame after its first enable
/// step.</summary>
public abstract class Behaviour : Component
{
    internal bool Started { get; set; }

    /// <summary>Tells one stay in the frame's lists from the next.</summary>
    internal int StayId { get; set; }

    /// <summary>A few behaviours run before or after all others in every step.</summary>
    protected internal virtual StepOrder Order => StepOrder.Normal;

    /// <summary>Runs the steps up to their first wait inside this call, and goes on with the frames. Ends when the
    /// object is deactivated or destroyed, not when this component is disabled.</summary>
    public Routine StartRoutine(IEnumerator<Wait> steps) => Stage.Running.Routines.Start(this, steps);

    public void StopAllRoutines() => Stage.Current?.Routines.StopAll(this);

    protected internal virtual void StartStep() { }

    protected internal virtual void FixedStep() { }

    protected internal virtual void UpdateStep() { }

    protected internal virtual void LateStep() { }

    /// <summary>The application went to the background, or came back.</summary>
    protected internal virtual void PauseStep(bool paused) { }

    protected internal virtual void FocusStep(bool focused) { }

    protected internal virtual void QuitStep() { }

    internal void EnterFrames() => Stage.Current?.UpdateLoop.Enter(this);

    internal void LeaveFrames() => StayId++;
}
