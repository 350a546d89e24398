namespace Tirro.Practice;

/// <summary>A bar that grows while a strumming pattern plays, and starts again with the pattern.</summary>
public class ChordSliderMover : Behaviour
{
    private const float PositionTolerance = 0.01f;

    /// <summary>Where the bar begins again after it was moved to <see cref="End"/>.</summary>
    public Vector2 Start { get; init; }

    public Vector2 End { get; init; }

    public required RectNode SliderMover { get; init; }

    /// <summary>The filled part of the bar, from 0 to 1.</summary>
    public float Progress { get; private set; }

    public void SetProgress(float progress) => Progress = progress;

    protected override void UpdateStep()
    {
        if (Math.Abs(SliderMover.LocalPosition.X - End.X) <= PositionTolerance)
        {
            SliderMover.LocalPosition = Start;
            Progress = 0;
        }
        SliderMover.Scale = new(Math.Clamp(Progress, 0, 1), 1);
    }
}
