namespace Cairnel;

/// <summary>What the application itself plays, for out of a loudspeaker the microphone hears it too.</summary>
public sealed class PlayedSound
{
    /// <summary>In samples. Devices play and hear whole blocks at once, so whoever compares the two is behind by as
    /// much.</summary>
    private const int MostBehind = SampleInput.Rate / 5;

    private readonly Lock _gate = new();
    private readonly float[] _samples = new float[SampleInput.Rate];
    private long _end;

    /// <summary>Whoever has the loudspeaker writes here.</summary>
    public static PlayedSound Application { get; } = new();

    /// <summary>The place of what is played next.</summary>
    internal long End
    {
        get
        {
            lock (_gate)
                return _end;
        }
    }

    /// <summary>The next frames of two channels, at the rate of <see cref="SampleInput"/>.</summary>
    public void Write(ReadOnlySpan<float> frames)
    {
        lock (_gate)
            for (var i = 0; i + 1 < frames.Length; i += 2)
                _samples[_end++ % _samples.Length] = (frames[i] + frames[i + 1]) / 2;
    }

    /// <summary>Reads on from a place. What isn't there yet is silence, and comes later.</summary>
    internal void Read(Span<float> samples, ref long place)
    {
        lock (_gate)
        {
            if (_end - place > MostBehind)
                place = _end;
            samples.Clear();
            if (_end - place < samples.Length)
                return;
            foreach (ref var sample in samples)
                sample = _samples[place++ % _samples.Length];
        }
    }
}
