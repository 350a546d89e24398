namespace Orvo.Core;

/// <summary>The base of all scene behaviours, with methods that are called when the application enters the background
/// or the foreground.</summary>
public abstract class BasicBehaviour : Behaviour
{
    // Until the first call, which always counts as a change.
    private bool _hasBeenTold;
    private bool _isQuitting;

    /// <summary>The object's rectangle, if it has one.</summary>
    public RectNode? RectTransform => Object.Get<RectNode>();

    /// <summary>Whether the behaviour was last told that the app is in the background.</summary>
    public bool Suspended { get; private set; } = true;

    protected bool IsQuitting => _isQuitting;

    protected override void PauseStep(bool paused)
    {
        if (_isQuitting || (_hasBeenTold && paused == Suspended))
            return;
        if (paused)
            OnEnterBackground();
        else
            OnEnterForeground();
        Suspended = paused;
        _hasBeenTold = true;
    }

    protected override void QuitStep() => _isQuitting = true;

    protected virtual void OnEnterBackground() { }

    protected virtual void OnEnterForeground() { }
}
