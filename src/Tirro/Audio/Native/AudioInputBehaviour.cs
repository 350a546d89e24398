namespace Modules.Audio;

/// Delivers what a microphone captures.
public abstract class AudioInputBehaviour : BasicBehaviour
{
    /// Samples, channels and frames of each new block.
    public abstract Action<float[], int, int>? OnAudioInput { get; set; }

    /// In Hz.
    public abstract Action<int>? OnSampleRateChanged { get; set; }

    /// Whether capture is wanted.
    public abstract bool Active { get; set; }
}
