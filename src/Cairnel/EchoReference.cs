using Cairnel.Analysis;

namespace Cairnel;

/// <summary>What the application itself plays, for out of a loudspeaker the microphone hears it too.</summary>
public sealed class EchoReference
{
    /// <summary>In samples. A wireless loudspeaker is late by up to a second and a half, and as much again is needed to
    /// tell so.</summary>
    private const int Capacity = 1 << 18;

    private readonly Lock _lock = new();
    private readonly float[] _samples = new float[Capacity];
    private long _end;

    /// <summary>Whoever has the loudspeaker writes here.</summary>
    public static EchoReference Application { get; } = new();

    /// <summary>The place of what is played next.</summary>
    internal long End
    {
        get
        {
            lock (_lock)
                return _end;
        }
    }

    /// <summary>Who knows what the loudspeaker and the room make of it, for whoever listens next on the same thread.
    /// </summary>
    internal EchoCanceller? LearnedCanceller { get; set; }

    /// <summary>The names of the loudspeaker and the microphone. What was learned of them says nothing about
    /// others.</summary>
    public string DeviceNames
    {
        set
        {
            if (field != value)
                LearnedCanceller = null;
            field = value;
        }
    } = "";

    /// <summary>The next frames of two channels, at the rate of <see cref="SampleInput"/>.</summary>
    public void Write(ReadOnlySpan<float> frames)
    {
        lock (_lock)
        {
            for (var i = 0; i + 1 < frames.Length; i += 2)
                _samples[_end++ % Capacity] = (frames[i] + frames[i + 1]) / 2;
        }
    }

    /// <summary>Reads what was played from a place on, which may lie between two samples. What isn't there is
    /// silence.</summary>
    /// <param name="pace">How far it is from one sample to the next.</param>
    internal void Read(Span<float> samples, double place, double pace)
    {
        lock (_lock)
        {
            for (var i = 0; i < samples.Length; i++)
                samples[i] = Interpolate(place + i * pace);
        }
    }

    /// <summary>A smooth line through four samples, of which the last may not be there yet.</summary>
    private float Interpolate(double place)
    {
        var at = (long)place;
        if (at >= _end || at <= Math.Max(0, _end - Capacity))
            return 0;
        var part = (float)(place - at);
        float a = this[at - 1], b = this[at];
        float c = this[Math.Min(at + 1, _end - 1)], d = this[Math.Min(at + 2, _end - 1)];
        return b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
    }

    private float this[long place] => _samples[place % Capacity];
}
