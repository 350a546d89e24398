namespace Engine;

/// <summary>Keeps the later clicks of a double or triple click away from what the first one has brought up.</summary>
internal sealed class DoubleClickFilter
{
    /// <summary>Longest pause between two taps of a finger that belong together. For a mouse, the system counts
    /// clicks.</summary>
    private const double MaxPauseSeconds = 0.5;

    /// <summary>The largest distance, in logical pixels, between two taps that belong together.</summary>
    private const float MaxDistance = 32;

    private SceneObject? _firstTarget;
    private Vector2 _lastPosition;
    private double _lastTime = double.NegativeInfinity;
    private bool _wasDragged;

    /// <summary>Called for every press. Returns whether it is meant for the object that it hit.</summary>
    public bool TryAccept(SceneObject? hit, in PointerChange press, Stage stage)
    {
        var clicked = HandlerDispatcher.NearestWithHandler<IPointerClick>(hit);
        var now = stage.Clock.UnscaledTime;
        var isTappedAgain = press.Id != 0 && now - _lastTime < MaxPauseSeconds
            && Vector2.Distance(press.Position, _lastPosition) < MaxDistance * stage.Surface.Density;
        var isRepeated = !_wasDragged && (press.IsRepeated || isTappedAgain);
        var isIgnored = isRepeated && clicked == _firstTarget
            && clicked?.Get<Button>() is { CountsDoubleClickOnce: true };
        // If the first object is still there, nothing came up: the user has gone on to another one beside it.
        if (!isRepeated
            || HandlerDispatcher.NearestWithHandler<IPointerClick>(stage.Renderer.HitTest(_lastPosition)?.Object)
                == _firstTarget)
        {
            _firstTarget = clicked;
        }

        _lastPosition = press.Position;
        _lastTime = now;
        _wasDragged = false;
        return clicked == _firstTarget && !isIgnored;
    }

    /// <summary>Called when the latest press became a drag. It was no click then, and the next one is the first of its
    /// series.</summary>
    public void OnDragged() => _wasDragged = true;
}
