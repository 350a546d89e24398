namespace Tirro.Tuner;

/// <summary>A meter with a needle instead of lights. The needle moves or turns between two ends, and fades once nothing
/// is tuned any more.</summary>
public sealed class TunerLedStrip : TunerVisualisationBase
{
    private const float RestTolerance = 0.001f;

    /// <summary>The position of the needle, which follows the value of the meter.</summary>
    private float _needlePosition = 0.5f;

    public required RectNode Left { get; init; }

    public required RectNode Right { get; init; }

    public required RectNode Pointer { get; init; }

    public required Group PointerCanvasGroup { get; init; }

    /// <summary>Maps a linear position on the meter to that of the needle between its ends, both from 0 to 1.</summary>
    public Func<float, float> Scale { get; init; } = static even => even;

    /// <summary>The graphics that take the colour of the needle.</summary>
    public IReadOnlyList<Graphic> PointerImages { get; init; } = [];

    /// <summary>The opacity that the needle loses in a second.</summary>
    public float PointerFadeOutSpeed { get; init; } = 0.5f;

    public override void SetLedColor(Colour colour)
    {
        foreach (var image in PointerImages)
            image.Colour = colour;
    }

    protected override void StartStep()
    {
        foreach (var segment in ActiveMeterSegments)
            segment.Object.Active = false;
    }

    protected override void UpdateStep()
    {
        base.UpdateStep();
        _needlePosition = Approach(_needlePosition, Clamped, Speed);
        var isResting = !IsActive && Math.Abs(Clamped - LastClamped) < RestTolerance;
        PointerCanvasGroup.Alpha =
            isResting ? PointerCanvasGroup.Alpha - PointerFadeOutSpeed * Stage.Running.Clock.Delta : 1;
        var fraction = Scale(Math.Clamp(_needlePosition, 0, 1));
        Pointer.Position = Vector2.Lerp(Left.Position, Right.Position, fraction);
        Pointer.Rotation = float.Lerp(Left.Rotation, Right.Rotation, fraction);
    }
}
