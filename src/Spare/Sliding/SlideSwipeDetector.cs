namespace Spare;

/// <summary>Measures the progress of a swipe to the left. The progress follows the drag, and returns to 0 after the
/// release.</summary>
public sealed class SlideSwipeDetector : Behaviour
{
    /// <summary>Distances are in pixels of a phone with a width of 1080, on all displays.</summary>
    private const float UnitsPerPoint = 1080f / 412;

    /// <summary>How fast the progress falls after the release: to about a third within a third of a second.</summary>
    private const float ReturnRate = 3;

    /// <summary>A smaller progress isn't visible.</summary>
    private const float MinVisibleProgress = 0.0001f;

    private Vector2 _touchStartPos;
    private Vector2 _touchCurrentPos;
    private double _touchStartTime;
    private bool _touchActive;

    /// <summary>The progress per unit of distance.</summary>
    public float SwipeScale { get; init; } = 0.0005f;

    /// <summary>The progress from which a swipe counts.</summary>
    public float ReleaseThreshold { get; init; } = 0.5f;

    /// <summary>Smaller movements aren't reported.</summary>
    public float SwipeThreshold { get; init; } = 0.05f;

    /// <summary>The limits of the progress. With a negative minimum, swipes to the right count as well.</summary>
    public (float Min, float Max) Range { get; init; } = (0, 1);

    public SceneObject? Target { get; init; }

    /// <summary>Raised with the progress.</summary>
    public SceneEvent<float> SwipeChanged { get; init; } = new();

    /// <summary>Raised with 1 for a swipe to the left, or -1 for one to the right.</summary>
    public SceneEvent<int> SwipeReleased { get; init; } = new();

    public float Progress { get; private set; }

    /// <summary>Whether the current touch began on the target.</summary>
    public bool TouchesTarget { get; private set; }

    /// <summary>The average velocity of the touch in units per second.</summary>
    public Vector2 Velocity => _touchActive && Stage.Running.Clock.Time > _touchStartTime
        ? (_touchCurrentPos - _touchStartPos) / (float)(Stage.Running.Clock.Time - _touchStartTime)
        : Vector2.Zero;

    public void SlideReset()
    {
        Progress = 0;
        _touchActive = false;
    }

    protected override void UpdateStep()
    {
        foreach (var touch in Stage.Running.Pointers.Touches)
            ProcessTouch(touch);
        if (_touchActive)
        {
            if (MathF.Abs(Progress) > SwipeThreshold)
                SwipeChanged.Raise(Progress);
        }
        else if (Progress != 0)
        {
            Progress *= Math.Clamp(1 - ReturnRate * Stage.Running.Clock.Delta, 0, 1);
            if (MathF.Abs(Progress) < MinVisibleProgress)
                Progress = 0;
            SwipeChanged.Raise(Progress);
        }
    }

    private void ProcessTouch(PointerChange touch)
    {
        var position = touch.Position / Stage.Running.Surface.Density * UnitsPerPoint;
        switch (touch.Phase)
        {
            case PointerPhase.Pressed:
                _touchStartPos = _touchCurrentPos = position;
                _touchStartTime = Stage.Running.Clock.Time;
                _touchActive = true;
                TouchesTarget = Target is { ActiveInTree: true } && Target.Rect.Contains(touch.Position);
                break;
            case PointerPhase.Moved when _touchActive:
                _touchCurrentPos = position;
                Progress = Math.Clamp((_touchStartPos.X - position.X) * SwipeScale, Range.Min, Range.Max);
                break;
            case PointerPhase.Released or PointerPhase.Cancelled when _touchActive:
                _touchActive = false;
                if (MathF.Abs(Progress) > ReleaseThreshold)
                    SwipeReleased.Raise(Progress < 0 ? -1 : 1);
                break;
        }
    }
}
