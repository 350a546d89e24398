namespace Cairnel;

/// What the application itself plays, for out of a loudspeaker the microphone hears it too.
public sealed class PlayedSound
{
    /// In samples. Devices play and hear whole blocks at once, so whoever compares the two is behind by as much.
    private const int MostBehind = SampleInput.Rate / 5;

    private readonly Lock _gate = new();
    private readonly float[] _samples = new float[SampleInput.Rate];
    private long _end;

    /// Whoever has the loudspeaker writes here.
    public static PlayedSound Application { get; } = new();

    /// The place of what is played next.
    internal long End
    {
        get
        {
            lock (_gate)
                return _end;
        }
    }

    /// The next frames of two channels, at the rate of <see cref="SampleInput"/>.
    public void Write(ReadOnlySpan<float> frames)
    {
        lock (_gate)
            for (var i = 0; i + 1 < frames.Length; i += 2)
                _samples[_end++ % _samples.Length] = (frames[i] + frames[i + 1]) / 2;
    }

    /// Reads on from a place. What isn't there yet is silence, and comes later.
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
