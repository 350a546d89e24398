namespace Engine;

/// <summary>A clip to which the microphone writes in a loop, for code that reads it once per frame.</summary>
public sealed class MicrophoneClip : IMicrophoneListener, IDisposable
{
    private readonly Microphone _microphone;
    private int _position;

    private MicrophoneClip(Microphone microphone, double seconds)
    {
        _microphone = microphone;
        Clip = new SoundClip((int)(seconds * Microphone.Rate), 1, Microphone.Rate) { Name = "Microphone" };
    }

    public SoundClip Clip { get; }

    /// <summary>The index of the next frame to be written.</summary>
    public int Position => Volatile.Read(ref _position);

    /// <summary>Starts recording, or returns null if the microphone can't be opened.</summary>
    public static MicrophoneClip? Start(double seconds = 1)
    {
        var microphone = Stage.Running.Microphone;
        MicrophoneClip clip = new(microphone, seconds);
        microphone.Add(clip);
        if (microphone.IsOpen)
            return clip;
        clip.Dispose();
        return null;
    }

    public void Dispose() => _microphone.Remove(this);

    public void OnSamples(ReadOnlySpan<float> samples)
    {
        Clip.Write(samples, _position);
        Volatile.Write(ref _position, (_position + samples.Length) % Clip.Frames);
    }
}
