/*
 * Listens to the tuner's two events from waking until destruction, and writes each pitch and data
 * point into its label as it arrives. Labels that aren't set are skipped, and without a tuner
 * nothing is written.
 */
using System.Globalization;
using Modules.Audio.Tuner;

namespace Tirro.EarTraining;

/// <summary>Shows the values of the tuner on the same object.</summary>
public sealed class PitchDetectorDebug : Behaviour
{
    private NativeTuner? _tuner;

    public TextLabel? PitchText { get; init; }

    public TextLabel? EnergyText { get; init; }

    public void OnPitch(float pitch) =>
        PitchText?.Text = string.Create(CultureInfo.InvariantCulture, $"Pitch: {pitch}");

    public void OnPitchDataPoint(TunerDataPoint point) => EnergyText?.Text = string.Create(CultureInfo.InvariantCulture,
        $"Total Energy: {point.TotalEnergy}\nWinner Energy: {point.WinnerEnergy}\nWinner Pitch: {point.WinnerPitch}");

    protected override void WakeStep()
    {
        _tuner = Object.Get<NativeTuner>();
        _tuner?.OnPitch.AddListener(OnPitch);
        _tuner?.OnPitchDataPoint.AddListener(OnPitchDataPoint);
    }

    protected override void DestroyStep()
    {
        // Uses the tuner kept by WakeStep, so the listeners are removed from the object they were
        // added to.
        _tuner?.OnPitch.RemoveListener(OnPitch);
        _tuner?.OnPitchDataPoint.RemoveListener(OnPitchDataPoint);
    }
}
