namespace Modules.Tuner.PitchTracker;

/// <summary>Keeps the latest samples of a signal. Positions are counted in samples from the beginning of the
/// signal.</summary>
public sealed class SampleBuffer<T> : IDisposable
{
    private T[] _buffer = [];
    private int _oldest;
    private int _available;

    public SampleBuffer() { }

    public SampleBuffer(int size) => SetSize(size);

    /// <summary>The position of the oldest sample.</summary>
    public long StartPosition { get; set; }

    public long EndPosition => StartPosition + _available;

    /// <summary>The number of stored samples.</summary>
    public int Available
    {
        get => _available;
        set => _available = Math.Clamp(value, 0, _buffer.Length);
    }

    public void Reset()
    {
        _oldest = 0;
        _available = 0;
        StartPosition = 0;
    }

    public void SetSize(int size)
    {
        Reset();
        if (size != _buffer.Length)
            _buffer = new T[size];
    }

    /// <summary>Sets all samples to 0.</summary>
    public void Clear() => Array.Clear(_buffer);

    /// <summary>Appends samples, and overwrites the oldest ones if there is no space left. Returns the number of
    /// appended samples, which is at most the size of the buffer.</summary>
    public int WriteBuffer(ReadOnlySpan<T> input)
    {
        var count = Math.Min(input.Length, _buffer.Length);
        if (count == 0)
            return 0;
        var writeIndex = (_oldest + _available) % _buffer.Length;
        var untilEnd = Math.Min(count, _buffer.Length - writeIndex);
        input[..untilEnd].CopyTo(_buffer.AsSpan(writeIndex));
        input[untilEnd..count].CopyTo(_buffer);
        var overwritten = Math.Max(0, _available + count - _buffer.Length);
        _oldest = (_oldest + overwritten) % _buffer.Length;
        StartPosition += overwritten;
        _available += count - overwritten;
        return count;
    }

    /// <summary>Reads samples. Returns false if not all of them are available.</summary>
    public bool ReadBuffer(Span<T> output, long startPosition)
    {
        if (startPosition < StartPosition || startPosition + output.Length > EndPosition)
            return false;
        for (var i = 0; i < output.Length; i++)
            output[i] = _buffer[(_oldest + startPosition - StartPosition + i) % _buffer.Length];
        return true;
    }

    public void Dispose() => SetSize(0);
}
