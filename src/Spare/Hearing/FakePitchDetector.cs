namespace Tirro.EarTraining;

/// <summary>Reports the notes that it is told to, for tests without an instrument.</summary>
public sealed class FakePitchDetector : PitchDetectorBase
{
    /// <summary>The pitch as a MIDI note.</summary>
    public float PitchInput { get; set; }

    public float EnergyInput { get; set; }

    protected override void UpdateStep()
    {
        if (Detecting)
            Publish(Math.Max(0, PitchInput), EnergyInput);
    }
}
