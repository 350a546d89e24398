namespace Engine;

/// <summary>The order in which behaviours run in each step of a frame.</summary>
public enum StepOrder
{
    First,
    Normal,
    Last,
}

/// <summary>A component that takes part in every frame.</summary>
public abstract class Behaviour : Component
{
    internal bool Started { get; set; }

    /// <summary>Identifies the behaviour's current entry in the update loop. Incremented when it enters and when it
    /// leaves, which makes older entries invalid.</summary>
    internal int UpdateEntryId { get; set; }

    protected internal virtual StepOrder Order => StepOrder.Normal;

    /// <summary>Starts a coroutine: runs it up to its first wait inside this call, and continues in later frames. It
    /// ends when the object is deactivated or destroyed, but not when this component is disabled.</summary>
    public Routine StartRoutine(IEnumerator<Wait> steps) => Stage.Running.Routines.Start(this, steps);

    public void StopAllRoutines() => Stage.Current?.Routines.StopAll(this);

    /// <summary>Runs once, in the first frame after the component is first enabled.</summary>
    protected internal virtual void StartStep() { }

    /// <summary>Runs in every frame, before all update steps.</summary>
    protected internal virtual void EarlyStep() { }

    /// <summary>Runs in every frame, before routines, tweens and posted callbacks.</summary>
    protected internal virtual void UpdateStep() { }

    /// <summary>Runs in every frame, after routines, tweens and posted callbacks.</summary>
    protected internal virtual void LateStep() { }

    /// <summary>Runs when the application is paused, as when its window is minimised, and when it is resumed.</summary>
    protected internal virtual void PauseStep(bool paused) { }

    /// <summary>Runs when the window gets or loses the focus.</summary>
    protected internal virtual void FocusStep(bool focused) { }

    /// <summary>Runs when the application ends.</summary>
    protected internal virtual void QuitStep() { }

    internal void JoinUpdateLoop() => Stage.Current?.UpdateLoop.Enter(this);

    internal void LeaveUpdateLoop() => UpdateEntryId++;
}
