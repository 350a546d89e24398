/*
 * Passes each step of its life on as an event, and also keeps the waking as a promise, which code
 * that comes later can still await.
 */
namespace Orvo.UI;

/// <summary>Raises events when its object is created, enabled, started and disabled.</summary>
public sealed class EngineEventHelper : Behaviour
{
    public SceneEvent OnAwake { get; init; } = new();

    public SceneEvent OnEnable { get; init; } = new();

    public SceneEvent OnStart { get; init; } = new();

    public SceneEvent OnDisable { get; init; } = new();

    public Promise DidAwake { get; } = new();

    protected override void WakeStep()
    {
        // Resolved before the event, so handlers of OnAwake already find the promise resolved.
        DidAwake.Resolve();
        OnAwake.Raise();
    }

    protected override void StartStep() => OnStart.Raise();

    protected override void EnableStep() => OnEnable.Raise();

    protected override void DisableStep() => OnDisable.Raise();
}
