namespace Engine;

/// <summary>Whether a behaviour runs before or after the others in each step.</summary>
public enum StepOrder
{
    First,
    Normal,
    Last,
}

/// <summary>A component that takes part in every frame. The start step runs once, in the first frame after the
/// component is first enabled.</summary>
public abstract class Behaviour : Component
{
    internal bool Started { get; set; }

    /// <summary>Incremented whenever the behaviour enters or leaves the update loop, so that older entries there count
    /// as left.</summary>
    internal int StayId { get; set; }

    /// <summary>Whether the behaviour runs before or after the normal ones in every step.</summary>
    protected internal virtual StepOrder Order => StepOrder.Normal;

    /// <summary>Runs the steps up to their first wait inside this call, and continues with the frames. Ends when the
    /// object is deactivated or destroyed, not when this component is disabled.</summary>
    public Routine StartRoutine(IEnumerator<Wait> steps) => Stage.Running.Routines.Start(this, steps);

    public void StopAllRoutines() => Stage.Current?.Routines.StopAll(this);

    /// <summary>Runs once, in the first frame after the component is first enabled.</summary>
    protected internal virtual void StartStep() { }

    /// <summary>Runs in every frame before all update steps, not at a fixed rate.</summary>
    protected internal virtual void FixedStep() { }

    /// <summary>Runs in every frame, before routines, tweens and posted callbacks.</summary>
    protected internal virtual void UpdateStep() { }

    /// <summary>Runs in every frame, after routines, tweens and posted callbacks.</summary>
    protected internal virtual void LateStep() { }

    /// <summary>Runs when the application is paused, as when its window is minimised, and when it is resumed.</summary>
    protected internal virtual void PauseStep(bool paused) { }

    protected internal virtual void FocusStep(bool focused) { }

    protected internal virtual void QuitStep() { }

    internal void EnterFrames() => Stage.Current?.UpdateLoop.Enter(this);

    internal void LeaveFrames() => StayId++;
}
