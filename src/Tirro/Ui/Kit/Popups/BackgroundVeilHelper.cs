namespace Tirro.UI;

/// <summary>Raises events for the lifecycle of its object. The event for enabling can be switched off.</summary>
public sealed class BackgroundVeilHelper : BasicBehaviour
{
    private bool _isVeilDisabled;

    public SceneEvent OnAwake { get; } = new();

    public SceneEvent OnEnabled { get; } = new();

    public SceneEvent OnStarted { get; } = new();

    public SceneEvent OnDisabled { get; } = new();

    /// <summary>Resolves when the object wakes.</summary>
    public Promise Awake { get; } = new();

    /// <summary>Suppresses <see cref="OnEnabled"/>, so that the background stays bright.</summary>
    public void DisableBackgroundVeil() => _isVeilDisabled = true;

    public void EnableBackgroundVeil() => _isVeilDisabled = false;

    protected override void WakeStep()
    {
        Awake.TryResolve();
        OnAwake.Raise();
    }

    protected override void StartStep() => OnStarted.Raise();

    protected override void EnableStep()
    {
        if (!_isVeilDisabled)
            OnEnabled.Raise();
    }

    protected override void DisableStep() => OnDisabled.Raise();
}
