/*
 * Drives the meter's needle from values kept by its base class: each step eases a smoothed value
 * towards Clamped, and sets the opacity by whether tuning is active or the value still changes.
 */
namespace Modules.Audio.Tuner;

/// A needle between two ends, which fades when nothing is tuned any more.
public sealed class TunerLedStrip : TunerVisualisationBase
{
    private const float AtRest = 0.001f;

    /// <summary>
    /// Starts half way between Left at 0 and Right at 1.
    /// </summary>
    private float _lerped = 0.5f;

    public required RectNode Left { get; init; }

    public required RectNode Right { get; init; }

    public required RectNode Pointer { get; init; }

    public required Group PointerCanvasGroup { get; init; }

    public Graphic? PointerImage { get; init; }

    /// Alpha in a second.
    public float PointerFadeOutSpeed { get; init; } = 0.5f;

    public override void SetLedColor(Colour colour) => PointerImage?.Colour = colour;

    protected override void StartStep()
    {
        foreach (var segment in ActiveMeterSegments)
            segment.Object.Active = false;
    }

    protected override void UpdateStep()
    {
        base.UpdateStep();
        _lerped = Follow(_lerped, Clamped, Speed);
        // Both conditions must hold before the needle fades; otherwise its alpha returns to 1 at
        // once. At 0.5 a second, a full fade takes 2 seconds.
        var isResting = !IsActive && Math.Abs(Clamped - LastClamped) < AtRest;
        PointerCanvasGroup.Alpha = isResting ? PointerCanvasGroup.Alpha - PointerFadeOutSpeed * Stage.Running.Clock.Delta : 1;
        Pointer.Position = Vector2.Lerp(Left.Position, Right.Position, Math.Clamp(_lerped, 0, 1));
    }
}
