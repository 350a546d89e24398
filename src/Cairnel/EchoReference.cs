using Cairnel.Analysis;

namespace Cairnel;

/// <summary>Keeps the latest samples that the application has played. The microphone hears them from the loudspeaker,
/// and the analysis removes them.</summary>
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
    /// <param name="step">The distance between two samples.</param>
    internal void Read(Span<float> samples, double position, double step)
    {
        lock (_lock)
        {
            for (var i = 0; i < samples.Length; i++)
                samples[i] = Interpolate(position + i * step);
        }
    }

    /// <summary>Interpolates with a Catmull-Rom spline through four samples. The last ones may not be available
    /// yet.</summary>
    private float Interpolate(double position)
    {
        var index = (long)position;
        if (index >= _end || index <= Math.Max(0, _end - Capacity))
            return 0;
        var fraction = (float)(position - index);
        float a = this[index - 1], b = this[index];
        float c = this[Math.Min(index + 1, _end - 1)], d = this[Math.Min(index + 2, _end - 1)];
        return b + fraction / 2 * (c - a + fraction * (2 * a - 5 * b + 4 * c - d + fraction * (3 * (b - c) + d - a)));
    }

    private float this[long position] => _samples[position % Capacity];
}
