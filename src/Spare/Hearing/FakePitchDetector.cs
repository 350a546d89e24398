namespace Tirro.EarTraining;

/// <summary>Plays what it is told, for trying screens without an instrument.</summary>
public sealed class FakePitchDetector : PitchDetectorBase
{
    public float PitchInput { get; set; }

    public float EnergyInput { get; set; }

    protected override void UpdateStep()
    {
        if (Detecting)
            Publish(Math.Max(0, PitchInput), EnergyInput);
    }
}
