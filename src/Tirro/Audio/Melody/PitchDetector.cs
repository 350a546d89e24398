using Modules.Audio.Tuner;

namespace Tirro.EarTraining;

/// Hears the microphone, as the tuner does.
public sealed class PitchDetector : PitchDetectorBase
{
    /// If none is given, the one beside it.
    public NativeTuner? Tuner { get; set; }

    protected override void WakeStep() => Tuner ??= Object.Get<NativeTuner>();

    /// Silence counts too: the tuner publishes it once, and the energy falls for as long as it lasts.
    protected override void UpdateStep()
    {
        if (Detecting && Tuner?.Output.Value is { } heard)
            Hear(heard.WinnerPitch, heard.WinnerEnergy);
    }
}
