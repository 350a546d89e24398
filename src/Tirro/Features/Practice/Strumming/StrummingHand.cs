using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>A hand that moves down and up over the strings, and shakes those that its fingertip passes.</summary>
public sealed class StrummingHand : Behaviour
{
    private Pose _up;
    private Pose _down;
    private Pose _strokeStart;
    private Vector2? _startingPosition;

    /// <summary>The height of the fingertip in the frame before.</summary>
    private float _tipHeight;

    /// <summary>The seconds since the stroke began.</summary>
    private float _strokeSeconds;
    private bool _isMovingDown;

    /// <summary>Where the hand is, and its rotation in degrees.</summary>
    private readonly record struct Pose(Vector2 Position, float Rotation);

    public required RectNode Hand { get; init; }

    public RectNode? Tip { get; init; }

    public IReadOnlyList<StringShaker> Strings { get; init; } = [];

    /// <summary>Marks the upper end of the movement. If one of the two ends is null, the hand moves by <see
    /// cref="YDeltaUp"/> and <see cref="YDeltaDown"/> from where it was built.</summary>
    public RectNode? TransformUp { get; init; }

    /// <summary>Marks the lower end of the movement.</summary>
    public RectNode? TransformDown { get; init; }

    /// <summary>The height of the upper end of the movement above the hand's original position.</summary>
    public float YDeltaUp { get; init; } = 30;

    /// <summary>The height of the lower end of the movement, negative since it is below the original
    /// position.</summary>
    public float YDeltaDown { get; init; } = -35;

    /// <summary>The rotation at the upper end, in degrees.</summary>
    public float RotationUp { get; init; } = 5;

    /// <summary>The rotation at the lower end, in degrees.</summary>
    public float RotationDown { get; init; } = -30;

    /// <summary>The number of strokes per second.</summary>
    public float HandMovementSpeed { get; init; } = 5;

    /// <summary>Moves the hand to its upper end, and reads both ends again.</summary>
    public void Reset()
    {
        // The starting position is known after the first frame.
        if (_startingPosition is not { } start)
            return;
        (_up, _down) = TransformUp is { } upperEnd && TransformDown is { } lowerEnd
            ? (FindPose(upperEnd), FindPose(lowerEnd))
            : (new(start + new Vector2(0, YDeltaUp), RotationUp),
                new(start + new Vector2(0, YDeltaDown), RotationDown));
        Hand.LocalPosition = _up.Position;
        Hand.Rotation = 0;
        _strokeSeconds = 0;
        _strokeStart = new(Hand.LocalPosition, 0);
        _tipHeight = Tip?.WorldMiddle.Y ?? 0;
    }

    public void OnOrientationChanged(bool isPortrait) => Reset();

    /// <summary>Starts a stroke. Even positions of a pattern go down.</summary>
    public void Stroke(int currentPosition)
    {
        _isMovingDown = currentPosition % 2 == 0;
        _strokeSeconds = 0;
        if (_startingPosition is null)
            return;
        _strokeStart = new(Hand.LocalPosition, Hand.Rotation);
        _tipHeight = Tip?.WorldMiddle.Y ?? 0;
    }

    /// <summary>Moves the hand, once a frame.</summary>
    /// <param name="phase">The progress of the stroke from 0 to 1; if it is negative, the hand moves at its own
    /// speed.</param>
    /// <param name="currentStrokeType">The direction in which the hand shakes strings; <see cref="StrokeType.None"/> if
    /// it only passes them.</param>
    public void Tick(float phase, StrokeType currentStrokeType)
    {
        // Before the first frame the hand has to stay where it was built.
        if (_startingPosition is null)
            return;
        // A phase is converted to the time that the hand itself would take for it.
        _strokeSeconds = phase < 0 ? _strokeSeconds + Stage.Running.Clock.Delta : phase / HandMovementSpeed;
        var part = Math.Clamp(_strokeSeconds * HandMovementSpeed, 0, 1);
        // The hand starts and ends slowly.
        var progress = part * part * (3 - 2 * part);
        var end = _isMovingDown ? _down : _up;
        Hand.LocalPosition = Vector2.Lerp(_strokeStart.Position, end.Position, progress);
        Hand.Rotation = float.Lerp(_strokeStart.Rotation, end.Rotation, progress);
        StrikeStrings(currentStrokeType);
    }

    protected override void StartStep()
    {
        _startingPosition = Hand.LocalPosition;
        Reset();
    }

    /// <summary>Finds the hand's pose at a marker. It moves the hand there and back, since the marker may have another
    /// parent.</summary>
    private Pose FindPose(RectNode marker)
    {
        var position = Hand.WorldPosition;
        var rotation = marker.Rotation;
        Hand.WorldPosition = marker.WorldPosition;
        Pose pose = new(Hand.LocalPosition, rotation);
        Hand.WorldPosition = position;
        return pose;
    }

    private void StrikeStrings(StrokeType stroke)
    {
        if (Tip is null)
            return;
        var previousHeight = _tipHeight;
        var currentHeight = Tip.WorldMiddle.Y;
        _tipHeight = currentHeight;
        foreach (var shaker in Strings)
        {
            var height = shaker.Object.Rect.WorldMiddle.Y;
            if (stroke == StrokeType.Upstroke && previousHeight < height && height <= currentHeight
                || stroke == StrokeType.Downstroke && currentHeight < height && height <= previousHeight)
            {
                shaker.ShakeImmediately(stroke);
            }
        }
    }
}
