namespace Tirro.EarTraining;

/// <summary>Detects the pitch of what is played.</summary>
public interface IPitchDetector
{
    /// <summary>Raised once a frame while detecting, with the pitch as a MIDI number with a fraction; 0 in
    /// silence.</summary>
    SceneEvent<float> OnPitch { get; }

    /// <summary>The smoothed energy of the sound.</summary>
    float Energy { get; }

    bool Detecting { get; set; }
}
