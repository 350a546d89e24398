/*
 * Shows and hides one step of a tutorial, with the object's SimpleAnimator if it has one, and
 * raises an event at each end. The screen's orientation decides which of the configured objects
 * are active.
 */
namespace Tirro.Shell;

/// <summary>The parts of a step that are only shown on upright, or only on wide screens.</summary>
public sealed record PopupTutorialConfig(
    IReadOnlyList<SceneObject> PortraitObjects, IReadOnlyList<SceneObject> LandscapeObjects);

/// <summary>One step of a tutorial, on its own object.</summary>
public sealed class PopupTutorialStep : Behaviour
{
    private SimpleAnimator? _animator;

    public PopupTutorialConfig Config { get; init; } = new([], []);

    public SceneEvent OnStart { get; init; } = new();

    public SceneEvent OnComplete { get; init; } = new();

    public void SwitchToOrientation(bool isPortrait)
    {
        foreach (var shown in Config.PortraitObjects)
            shown.Active = isPortrait;
        foreach (var shown in Config.LandscapeObjects)
            shown.Active = !isPortrait;
    }

    internal void Begin()
    {
        Object.Active = true;
        _animator?.Appear();
        OnStart.Raise();
    }

    internal void Complete()
    {
        // Without an animator the step is hidden at once. With one it stays active until it has
        // disappeared, so OnComplete can be raised while it is still visible.
        if (_animator is null)
            Object.Active = false;
        _animator?.Disappear(() => Object.Active = false);
        OnComplete.Raise();
    }

    protected override void WakeStep() => _animator = Object.Get<SimpleAnimator>();

    /// <summary>
    /// Sets the orientation at each enabling, and leaves the objects as they are if there is no
    /// layout manager.
    /// </summary>
    protected override void EnableStep()
    {
        if (LayoutManager.Instance is not null)
            SwitchToOrientation(LayoutManager.IsPortrait);
    }
}
