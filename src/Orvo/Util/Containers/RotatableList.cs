namespace Orvo.Core.Container;

/// <summary>A list used as a ring with a movable head. The head is an index: it does not follow insertions and
/// removals.</summary>
public class RotatableList<T> : List<T>
{
    private int _head;

    public T Head
    {
        get => this[_head];
        set => this[_head] = value;
    }

    /// <summary>The element before the head in ring order.</summary>
    public T Tail
    {
        get => this[TailIndex];
        set => this[TailIndex] = value;
    }

    private int TailIndex => _head == 0 ? Count - 1 : _head - 1;

    /// <summary>Makes the next element the head.</summary>
    public void RotateRight() => _head = _head + 1 == Count ? 0 : _head + 1;

    /// <summary>Makes the previous element the head.</summary>
    public void RotateLeft() => _head = _head - 1 < 0 ? Count - 1 : _head - 1;

    /// <summary>Returns the element that comes this many steps after the head.</summary>
    public T FromHead(int steps) => this[(_head + steps) % Count];

    public new void Clear()
    {
        base.Clear();
        _head = 0;
    }

    /// <summary>Enumerates the elements in ring order, from the head on.</summary>
    public new IEnumerator<T> GetEnumerator()
    {
        var i = _head;
        while (i < Count)
        {
            yield return this[i];
            i = i + 1 == Count ? 0 : i + 1;
            if (i == _head)
                yield break;
        }
    }
}
