namespace Orvo.Concurrency;

/// <summary>A ring buffer for one writing and one reading thread. One slot always stays free, because a full buffer
/// would otherwise look like an empty one.</summary>
public sealed class LockFreeQueue<T>
{
    private readonly T[] _buffer;
    private readonly int _mask;

    /// <summary>The next slot to write. Only changed by the writer.</summary>
    private int _writeIndex;

    /// <summary>The next slot to read. Only changed by the reader.</summary>
    private int _readIndex;

    public LockFreeQueue(int capacityPowerOfTwo)
    {
        if (!BitOperations.IsPow2(capacityPowerOfTwo))
            throw new ArgumentException("Capacity must be a power of two.", nameof(capacityPowerOfTwo));
        _buffer = new T[capacityPowerOfTwo];
        _mask = capacityPowerOfTwo - 1;
    }

    public bool TryEnqueue(T item)
    {
        var next = (_writeIndex + 1) & _mask;
        if (next == Volatile.Read(ref _readIndex))
            return false;
        _buffer[_writeIndex] = item;
        // Written last, so that the reader never sees the slot without its item.
        Volatile.Write(ref _writeIndex, next);
        return true;
    }

    public bool TryDequeue(out T item)
    {
        if (_readIndex == Volatile.Read(ref _writeIndex))
        {
            item = default!;
            return false;
        }

        item = _buffer[_readIndex];
        _buffer[_readIndex] = default!;
        // Written last, so that the writer can't replace the item too early.
        Volatile.Write(ref _readIndex, (_readIndex + 1) & _mask);
        return true;
    }
}
