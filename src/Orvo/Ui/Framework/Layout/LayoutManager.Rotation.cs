namespace Orvo.UI;

using Promise = Orvo.Core.Promise;

/// <summary>Which way the screen may be turned.</summary>
public sealed partial class LayoutManager
{
    private Routine? _stableWait;

    /// <summary>The screen has the shape that was asked for.</summary>
    public bool IsOrientationStable { get; private set; }

    public bool IsAutorotationAllowed { get; private set; }

    public void AllowAutorotationToLandscape()
    {
        IsAutorotationAllowed = true;
        Stage.Running.Host.RequestOrientation(SurfaceShape.Any);
        // Whoever still waits for another shape would wait for a hand to turn the screen.
        if (!IsOrientationStable)
            Await(static _ => true);
    }

    public void LimitAutorotationToPortrait()
    {
        IsAutorotationAllowed = false;
        Limit(SurfaceShape.Portrait, static size => size.X < size.Y);
    }

    /// <summary>The callback comes when the screen is wide.</summary>
    public void LimitAutorotationToLandscape(Action? completion = null) =>
        Limit(SurfaceShape.Landscape, static size => size.Y < size.X, completion);

    /// <summary>Never resolves inside the call.</summary>
    public Promise WaitForStableLayout()
    {
        Promise promise = new();
        StartRoutine(Wait(promise));
        return promise;
    }

    private IEnumerator<Wait> Wait(Promise promise)
    {
        yield return Engine.Wait.Until(() => _currentLayoutType != LayoutType.Any && IsOrientationStable);
        EngineLast.ExecuteInLateUpdate(() => promise.TryResolve());
    }

    private void Limit(SurfaceShape shape, Func<Vector2, bool> isThere, Action? completion = null)
    {
        Stage.Running.Host.RequestOrientation(shape);
        IsOrientationStable = false;
        Await(isThere, completion);
    }

    private void Await(Func<Vector2, bool> isThere, Action? completion = null)
    {
        _stableWait?.Stop();
        // Pages that go with the whole scene still give back what they asked for.
        _stableWait = ActiveAndEnabled ? StartRoutine(WaitForShape(isThere, completion)) : null;
    }

    private IEnumerator<Wait> WaitForShape(Func<Vector2, bool> isThere, Action? completion)
    {
        yield return Engine.Wait.Until(() => isThere(ScreenSize));
        yield return Engine.Wait.NextFrame;
        IsOrientationStable = true;
        completion?.Invoke();
    }
}
