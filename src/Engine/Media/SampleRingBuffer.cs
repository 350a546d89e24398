namespace Engine;

/// <summary>The newest stretch of a sound, in stereo frames that are counted from its beginning.</summary>
internal sealed class SampleRingBuffer
{
    public const int Capacity = 1 << 16;

    private readonly float[] _samples = new float[2 * Capacity];

    private long _first;

    /// <summary>The frame that is written next.</summary>
    public long End { get; private set; }

    public void StartAt(long frame) => _first = End = frame;

    /// <summary>Forgets what was written from this frame on.</summary>
    public void CutAt(long frame) => End = frame;

    public void Write(ReadOnlySpan<float> samples, int channels)
    {
        var right = channels > 1 ? 1 : 0;
        for (var i = 0; i < samples.Length; i += channels, End++)
        {
            var at = 2 * (int)(End & (Capacity - 1));
            _samples[at] = samples[i];
            _samples[at + 1] = samples[i + right];
        }
    }

    /// <summary>Silence before what was written first and after what was written last.</summary>
    public Vector2 At(double place)
    {
        var frame = (long)Math.Floor(place);
        var first = At(frame);
        var between = (float)(place - frame);
        return between == 0 ? first : Vector2.Lerp(first, At(frame + 1), between);
    }

    public Vector2 At(long frame)
    {
        if (frame < _first || frame >= End)
            return Vector2.Zero;
        var at = 2 * (int)(frame & (Capacity - 1));
        return new(_samples[at], _samples[at + 1]);
    }
}
