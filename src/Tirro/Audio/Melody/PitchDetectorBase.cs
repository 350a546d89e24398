namespace Tirro.EarTraining;

/// <summary>The common part of pitch detectors: raises the event for each pitch, and smooths the energy.</summary>
public abstract class PitchDetectorBase : Behaviour, IPitchDetector
{
    /// <summary>The part of the difference to a new reading by which the smoothed energy changes.</summary>
    private const float Smoothing = 0.1f;

    public SceneEvent<float> OnPitch { get; init; } = [];

    public float Energy { get; private set; }

    /// <summary>Whether pitches are detected. Starting resets the energy.</summary>
    public bool Detecting
    {
        get;
        set
        {
            if (value && !field)
                Energy = 0;
            field = value;
        }
    }

    /// <summary>Updates the smoothed energy, and raises <see cref="OnPitch"/>.</summary>
    protected void Publish(float pitch, float energy)
    {
        Energy += (energy - Energy) * Smoothing;
        OnPitch.Raise(pitch);
    }
}
