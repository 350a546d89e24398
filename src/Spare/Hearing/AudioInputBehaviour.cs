namespace Modules.Audio;

/// <summary>Provides the samples of a microphone.</summary>
public abstract class AudioInputBehaviour : BasicBehaviour
{
    /// <summary>Called with the samples, channels and frames of each new block.</summary>
    public abstract Action<float[], int, int>? OnAudioInput { get; set; }

    /// <summary>Called with the sample rate in Hz.</summary>
    public abstract Action<int>? OnSampleRateChanged { get; set; }

    /// <summary>Whether the microphone is requested.</summary>
    public abstract bool Active { get; set; }
}
