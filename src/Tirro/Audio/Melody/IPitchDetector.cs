namespace Tirro.EarTraining;

/// <summary>Says which note is played.</summary>
public interface IPitchDetector
{
    /// <summary>A note number with its fraction, once a frame while it detects; 0 when nothing sounds.</summary>
    SceneEvent<float> OnPitch { get; }

    /// <summary>How loud it is played, smoothed.</summary>
    float Energy { get; }

    bool Detecting { get; set; }
}
