namespace Tirro.Shell;

/// <summary>Turns a swipe to the left into a progress that follows the finger and falls back when it is
/// released.</summary>
public sealed class SlideSwipeDetector : Behaviour
{
    /// <summary>Ways are counted in pixels of a phone that has 1080 of them across, whatever the display.</summary>
    private const float UnitsPerPoint = 1080f / 412;

    /// <summary>Below this nobody sees it any more.</summary>
    private const float Nothing = 0.0001f;

    private Vector2 _touchStartPos;
    private Vector2 _touchCurrentPos;
    private double _touchStartTime;
    private bool _touchActive;

    /// <summary>Progress for each unit of the way.</summary>
    public float SwipeScale { get; init; } = 0.0005f;

    /// <summary>How far a swipe must have come to count.</summary>
    public float ReleaseThreshold { get; init; } = 0.5f;

    /// <summary>Smaller movements are not told.</summary>
    public float SwipeThreshold { get; init; } = 0.05f;

    public (float Min, float Max) Range { get; init; } = (0, 1);

    public SceneObject? Target { get; init; }

    public SceneEvent<float> SwipeChanged { get; init; } = new();

    /// <summary>1 for a swipe to the left, -1 for one to the right.</summary>
    public SceneEvent<int> SwipeReleased { get; init; } = new();

    public float Progress { get; private set; }

    /// <summary>The present touch began on the target.</summary>
    public bool TouchesTarget { get; private set; }

    /// <summary>In units a second since the touch began.</summary>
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
            Follow(touch);
        if (_touchActive)
        {
            if (MathF.Abs(Progress) > SwipeThreshold)
                SwipeChanged.Raise(Progress);
        }
        else if (Progress != 0)
        {
            Progress *= Math.Clamp(1 - 3 * Stage.Running.Clock.Delta, 0, 1);
            if (MathF.Abs(Progress) < Nothing)
                Progress = 0;
            SwipeChanged.Raise(Progress);
        }
    }

    private void Follow(PointerChange touch)
    {
        var place = touch.Position / Stage.Running.Surface.Density * UnitsPerPoint;
        switch (touch.Phase)
        {
            case PointerPhase.Pressed:
                _touchStartPos = _touchCurrentPos = place;
                _touchStartTime = Stage.Running.Clock.Time;
                _touchActive = true;
                TouchesTarget = Target is { ActiveInTree: true } && Target.Rect.Contains(touch.Position);
                break;
            case PointerPhase.Moved when _touchActive:
                _touchCurrentPos = place;
                Progress = Math.Clamp((_touchStartPos.X - place.X) * SwipeScale, Range.Min, Range.Max);
                break;
            case PointerPhase.Released or PointerPhase.Cancelled when _touchActive:
                _touchActive = false;
                if (MathF.Abs(Progress) > ReleaseThreshold)
                    SwipeReleased.Raise(Progress < 0 ? -1 : 1);
                break;
        }
    }
}
