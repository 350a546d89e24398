using Cairnel.Analysis;

namespace Cairnel;

/// <summary>Keeps the latest samples that the application has played, since the microphone hears them from a
/// loudspeaker.</summary>
public sealed class EchoReference
{
    /// <summary>The number of samples that are kept. Wireless loudspeakers are late by up to 1.5 seconds, and finding
    /// the delay takes as much again.</summary>
    private const int Capacity = 1 << 18;

    private readonly Lock _lock = new();
    private readonly float[] _samples = new float[Capacity];
    private long _end;

    /// <summary>The sound of this application, written by its mixer.</summary>
    public static EchoReference Application { get; } = new();

    /// <summary>The position of the next sample.</summary>
    internal long End
    {
        get
        {
            lock (_lock)
                return _end;
        }
    }

    /// <summary>The canceller that knows the loudspeaker and the room, from which new ones on the same thread
    /// start.</summary>
    internal EchoCanceller? LearnedCanceller { get; set; }

    /// <summary>The names of the loudspeaker and the microphone. Changing them drops what was learned.</summary>
    public string DeviceNames
    {
        set
        {
            if (field != value)
                LearnedCanceller = null;
            field = value;
        }
    } = "";

    /// <summary>Writes the next stereo frames, at the rate of <see cref="SampleInput"/>.</summary>
    public void Write(ReadOnlySpan<float> frames)
    {
        lock (_lock)
        {
            for (var i = 0; i + 1 < frames.Length; i += 2)
                _samples[_end++ % Capacity] = (frames[i] + frames[i + 1]) / 2;
        }
    }

    /// <summary>Reads samples from a position, which may be fractional. Samples that aren't available are 0.</summary>
    /// <param name="pace">The distance between two samples.</param>
    internal void Read(Span<float> samples, double place, double pace)
    {
        lock (_lock)
        {
            for (var i = 0; i < samples.Length; i++)
                samples[i] = Interpolate(place + i * pace);
        }
    }

    /// <summary>Interpolates with a cubic curve through four samples. The last one may not be available yet.</summary>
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
