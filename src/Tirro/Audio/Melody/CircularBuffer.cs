using System.Collections;

namespace Tirro.EarTraining;

/// <summary>Keeps the last items that were added. It is always full: at first with default values.</summary>
public sealed class CircularBuffer<T>(int capacity) : IEnumerable<T?>
{
    private readonly T?[] _buffer = new T?[capacity];

    /// <summary>The oldest item, which is replaced next.</summary>
    private int _oldestIndex;

    public int Count => _buffer.Length;

    public void Add(T item)
    {
        _buffer[_oldestIndex] = item;
        _oldestIndex = (_oldestIndex + 1) % _buffer.Length;
    }

    /// <summary>Gets an item; index 0 is the oldest.</summary>
    public T? Get(int index) => _buffer[(index + _oldestIndex) % _buffer.Length];

    public IEnumerator<T?> GetEnumerator()
    {
        for (var i = 0; i < Count; i++)
            yield return Get(i);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
