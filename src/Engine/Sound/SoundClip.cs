namespace Engine;

/// <summary>A sound in memory, with interleaved samples between −1 and 1.</summary>
public sealed class SoundClip
{
    /// <summary>The maximum number of samples for which memory is reserved before they are decoded.</summary>
    private const int MaxInitialSamples = 1 << 24;

    private readonly float[] _samples;

    public SoundClip(float[] samples, int channels, int rate)
    {
        if (samples.Length == 0)
            throw new ArgumentException("A clip needs samples.", nameof(samples));
        if (channels < 1 || samples.Length % channels != 0)
            throw new ArgumentException($"{samples.Length} samples are not for {channels} channels.", nameof(channels));
        ArgumentOutOfRangeException.ThrowIfLessThan(rate, 1);
        _samples = samples;
        Channels = channels;
        Rate = rate;
    }

    public SoundClip(int frames, int channels, int rate) : this(new float[frames * channels], channels, rate) { }

    public string Name { get; set; } = "";

    public int Channels { get; }

    /// <summary>The sample rate in frames per second.</summary>
    public int Rate { get; }

    public int Frames => _samples.Length / Channels;

    /// <summary>The length in seconds.</summary>
    public double Duration => (double)Frames / Rate;

    internal ReadOnlySpan<float> Samples => _samples;

    /// <summary>Decodes an Ogg Vorbis or WAV file.</summary>
    public static SoundClip Decode(byte[] file, string name = "")
    {
        using var sound = SoundFile.Open(new MemoryStream(file, writable: false));
        // A file can claim to be longer than it is.
        var claimedSamples = sound.Frames * sound.Channels;
        var samples = new float[Math.Min(claimedSamples, MaxInitialSamples)];
        var length = 0;
        while (sound.Read(samples.AsSpan(length)) is > 0 and var count)
        {
            length += count;
            if (length == samples.Length && length < claimedSamples)
                Array.Resize(ref samples, 2 * length);
        }

        if (length == 0)
            throw new InvalidDataException("The sound is empty.");
        Array.Resize(ref samples, length);
        return new SoundClip(samples, sound.Channels, sound.Rate) { Name = name };
    }

    /// <summary>Returns the first channel at another speed, which also changes the pitch: at 2, it is half as long and
    /// an octave higher.</summary>
    public float[] Resample(double speed)
    {
        var stereo = new float[2 * (int)(Frames / speed)];
        new ClipVoice(this, 0, false).Resample(stereo, speed);
        return [.. stereo.Where(static (_, i) => i % 2 == 0)];
    }

    /// <summary>Reads samples from this frame on. After the end, continues at the beginning.</summary>
    public void Read(Span<float> target, int frame)
    {
        var offset = SampleOffset(frame);
        while (target.Length > 0)
        {
            var count = Math.Min(target.Length, _samples.Length - offset);
            _samples.AsSpan(offset, count).CopyTo(target);
            target = target[count..];
            offset = 0;
        }
    }

    /// <summary>Writes samples from this frame on. After the end, continues at the beginning.</summary>
    public void Write(ReadOnlySpan<float> source, int frame)
    {
        var offset = SampleOffset(frame);
        while (source.Length > 0)
        {
            var count = Math.Min(source.Length, _samples.Length - offset);
            source[..count].CopyTo(_samples.AsSpan(offset));
            source = source[count..];
            offset = 0;
        }
    }

    private int SampleOffset(int frame)
    {
        var wrapped = frame % Frames;
        return (wrapped < 0 ? wrapped + Frames : wrapped) * Channels;
    }
}
