using Modules.Audio.Tuner;

namespace Tirro.EarTraining;

/// <summary>Hears the microphone, as the tuner does.</summary>
public sealed class PitchDetector : PitchDetectorBase
{
    /// <summary>If none is given, the one beside it.</summary>
    public NativeTuner? Tuner { get; set; }

    protected override void WakeStep() => Tuner ??= Object.Get<NativeTuner>();

    /// <summary>Silence counts too: the tuner publishes it once, and the energy falls for as long as it
    /// lasts.</summary>
    protected override void UpdateStep()
    {
        if (Detecting && Tuner?.Output.Value is { } heard)
            Publish(heard.WinnerPitch, heard.WinnerEnergy);
    }
}
