namespace Tirro.EarTraining;

/// <summary>Passes on what is played, and follows its loudness softly.</summary>
public abstract class PitchDetectorBase : Behaviour, IPitchDetector
{
    private const float Smoothing = 0.1f;

    public SceneEvent<float> OnPitch { get; init; } = [];

    public float Energy { get; private set; }

    /// <summary>What was loud before it began is over.</summary>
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

    protected void Publish(float pitch, float energy)
    {
        Energy += (energy - Energy) * Smoothing;
        OnPitch.Raise(pitch);
    }
}
