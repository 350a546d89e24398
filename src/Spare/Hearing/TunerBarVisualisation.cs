using Tirro.Tuner;

namespace Spare;

/// <summary>Shows how far a string is out of tune, by two bars from the middle: one for too low, and one for too
/// high.</summary>
public sealed class TunerBarVisualisation : TunerVisualisationBase
{
    private const float FollowRate = 10;

    private Vector2 _restSize;
    private double _startFadeTime;

    /// <summary>The smoothed distance from the right pitch, from 0 to 1.</summary>
    private float _offset;
    private bool _fading;

    public required RectNode TooLowPointer { get; init; }

    public required RectNode TooHighPointer { get; init; }

    /// <summary>The area of both bars.</summary>
    public required RectNode PointerArea { get; init; }

    public required Group PointerCanvasGroup { get; init; }

    public IReadOnlyList<Graphic> PointerImages { get; init; } = [];

    public Colour GreenColor { get; init; }

    public Colour RedColor { get; init; }

    public required Curve FadeCurve { get; init; }

    public required Curve ColorCurve { get; init; }

    /// <summary>The time in seconds in which the bars fade out after the last note.</summary>
    public float FadeTime { get; init; }

    protected override void StartStep() => _restSize = TooLowPointer.Size;

    protected override void UpdateStep()
    {
        base.UpdateStep();
        _offset = Approach(_offset, Math.Abs(Clamped - 0.5f) * 2, FollowRate);
        if (IsActive)
            UpdateColour();
        else
            FadeOut();
        var barSize = _restSize with { X = _offset * PointerArea.Width / 2 };
        TooLowPointer.Size = Clamped < 0.5f ? barSize : _restSize;
        TooHighPointer.Size = Clamped > 0.5f ? barSize : _restSize;
    }

    private void UpdateColour()
    {
        _fading = false;
        PointerCanvasGroup.Alpha = 1;
        var colour = Engine.Colour.Lerp(GreenColor, RedColor, Math.Clamp(ColorCurve.Evaluate(Math.Abs(_offset)), 0, 1));
        foreach (var image in PointerImages)
            image.Colour = colour;
    }

    private void FadeOut()
    {
        var now = Stage.Running.Clock.Time;
        if (!_fading)
        {
            _fading = true;
            _startFadeTime = now;
        }
        PointerCanvasGroup.Alpha = FadeCurve.Evaluate((float)(now - _startFadeTime) / FadeTime);
    }
}
