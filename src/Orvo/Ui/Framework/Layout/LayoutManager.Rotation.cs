namespace Orvo.UI;

public sealed partial class LayoutManager
{
    private Routine? _orientationWait;

    /// <summary>Whether the screen has the requested orientation.</summary>
    public bool IsOrientationStable { get; private set; }

    public bool IsAutorotationAllowed { get; private set; }

    /// <summary>Lets the screen have any orientation.</summary>
    public void AllowAutorotationToLandscape()
    {
        IsAutorotationAllowed = true;
        Stage.Running.Host.RequestOrientation(SurfaceOrientation.Any);
        // Otherwise the wait for an orientation that was requested earlier would last until the user turns the screen.
        if (!IsOrientationStable)
            StartOrientationWait(static _ => true);
    }

    /// <summary>Locks the screen to portrait.</summary>
    public void LimitAutorotationToPortrait()
    {
        IsAutorotationAllowed = false;
        LockOrientation(SurfaceOrientation.Portrait, static size => size.X < size.Y);
    }

    /// <summary>Locks the screen to landscape. The callback runs once it has that orientation.</summary>
    public void LimitAutorotationToLandscape(Action? completion = null) =>
        LockOrientation(SurfaceOrientation.Landscape, static size => size.Y < size.X, completion);

    /// <summary>Resolves when the orientation is stable, but never during the call.</summary>
    public Promise WaitForStableLayout()
    {
        Promise promise = new();
        StartRoutine(ResolveWhenStable(promise));
        return promise;
    }

    private IEnumerator<Wait> ResolveWhenStable(Promise promise)
    {
        yield return Engine.Wait.Until(() => _currentLayoutType != LayoutType.Any && IsOrientationStable);
        EngineLast.ExecuteInLateUpdate(() => promise.TryResolve());
    }

    private void LockOrientation(
        SurfaceOrientation orientation, Func<Vector2, bool> hasOrientation, Action? completion = null)
    {
        Stage.Running.Host.RequestOrientation(orientation);
        IsOrientationStable = false;
        StartOrientationWait(hasOrientation, completion);
    }

    private void StartOrientationWait(Func<Vector2, bool> hasOrientation, Action? completion = null)
    {
        _orientationWait?.Stop();
        // A page also resets the orientation while its scene is unloaded, when no routine can be started any more.
        _orientationWait = ActiveAndEnabled ? StartRoutine(WaitForOrientation(hasOrientation, completion)) : null;
    }

    private IEnumerator<Wait> WaitForOrientation(Func<Vector2, bool> hasOrientation, Action? completion)
    {
        yield return Engine.Wait.Until(() => hasOrientation(ScreenSize));
        yield return Engine.Wait.NextFrame;
        IsOrientationStable = true;
        completion?.Invoke();
    }
}
