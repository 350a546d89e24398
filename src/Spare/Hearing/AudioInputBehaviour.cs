namespace Modules.Audio;

/// <summary>Delivers what a microphone captures.</summary>
public abstract class AudioInputBehaviour : BasicBehaviour
{
    /// <summary>Samples, channels and frames of each new block.</summary>
    public abstract Action<float[], int, int>? OnAudioInput { get; set; }

    /// <summary>In Hz.</summary>
    public abstract Action<int>? OnSampleRateChanged { get; set; }

    /// <summary>Whether capture is wanted.</summary>
    public abstract bool Active { get; set; }
}
