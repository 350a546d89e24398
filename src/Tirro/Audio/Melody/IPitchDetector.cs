namespace Tirro.EarTraining;

/// Says which note is played.
public interface IPitchDetector
{
    /// A note number with its fraction, once a frame while it detects; 0 when nothing sounds.
    SceneEvent<float> OnPitch { get; }

    /// How loud it is played, smoothed.
    float Energy { get; }

    bool Detecting { get; set; }
}
