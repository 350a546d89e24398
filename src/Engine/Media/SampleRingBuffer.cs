namespace Engine;

/// <summary>The latest part of a sound, in stereo frames that are counted from its beginning.</summary>
internal sealed class SampleRingBuffer
{
    /// <summary>The number of frames that are kept. A power of two, so that a bit mask wraps the indices.</summary>
    public const int Capacity = 1 << 16;

    private readonly float[] _samples = new float[2 * Capacity];

    private long _first;

    /// <summary>The index of the next frame to be written.</summary>
    public long End { get; private set; }

    /// <summary>Empties the buffer. Writing continues with this frame.</summary>
    public void StartAt(long frame) => _first = End = frame;

    /// <summary>Drops everything from this frame on.</summary>
    public void CutAt(long frame) => End = frame;

    public void Write(ReadOnlySpan<float> samples, int channels)
    {
        var right = channels > 1 ? 1 : 0;
        for (var i = 0; i < samples.Length; i += channels, End++)
        {
            var index = 2 * (int)(End & (Capacity - 1));
            _samples[index] = samples[i];
            _samples[index + 1] = samples[i + right];
        }
    }

    /// <summary>Returns the interpolated sample at this position, or silence outside the buffered part.</summary>
    public Vector2 At(double position)
    {
        var frame = (long)Math.Floor(position);
        var first = At(frame);
        var fraction = (float)(position - frame);
        return fraction == 0 ? first : Vector2.Lerp(first, At(frame + 1), fraction);
    }

    public Vector2 At(long frame)
    {
        if (frame < _first || frame >= End)
            return Vector2.Zero;
        var index = 2 * (int)(frame & (Capacity - 1));
        return new(_samples[index], _samples[index + 1]);
    }
}
