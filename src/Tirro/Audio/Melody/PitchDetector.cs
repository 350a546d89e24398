using Modules.Audio.Tuner;

namespace Tirro.EarTraining;

/// <summary>Detects the pitch with the tuner.</summary>
public sealed class PitchDetector : PitchDetectorBase
{
    /// <summary>The tuner to read. If null, the one on the same object is used.</summary>
    public NativeTuner? Tuner { get; set; }

    protected override void WakeStep() => Tuner ??= Object.Get<NativeTuner>();

    /// <summary>Publishes silence as well, so that the energy falls.</summary>
    protected override void UpdateStep()
    {
        if (Detecting && Tuner?.Output.Value is { } heard)
            Publish(heard.WinnerPitch, heard.WinnerEnergy);
    }
}
