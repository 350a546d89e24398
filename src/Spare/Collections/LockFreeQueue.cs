namespace Orvo.Concurrency;

/// <summary>A ring buffer for one writing and one reading thread. One slot always stays free.</summary>
public sealed class LockFreeQueue<T>
{
    private readonly T[] _buffer;
    private readonly int _mask;

    /// <summary>The next slot to write. Only changed by the writer.</summary>
    private int _head;

    /// <summary>The next slot to read. Only changed by the reader.</summary>
    private int _tail;

    public LockFreeQueue(int capacityPowerOfTwo)
    {
        if (!BitOperations.IsPow2(capacityPowerOfTwo))
            throw new ArgumentException("Capacity must be a power of two.", nameof(capacityPowerOfTwo));
        _buffer = new T[capacityPowerOfTwo];
        _mask = capacityPowerOfTwo - 1;
    }

    public bool TryEnqueue(T item)
    {
        var next = (_head + 1) & _mask;
        if (next == Volatile.Read(ref _tail))
            return false;
        _buffer[_head] = item;
        // Written last, so that the reader never sees the slot without its item.
        Volatile.Write(ref _head, next);
        return true;
    }

    public bool TryDequeue(out T item)
    {
        if (_tail == Volatile.Read(ref _head))
        {
            item = default!;
            return false;
        }

        item = _buffer[_tail];
        _buffer[_tail] = default!;
        // Written last, so that the writer can't replace the item too early.
        Volatile.Write(ref _tail, (_tail + 1) & _mask);
        return true;
    }
}
