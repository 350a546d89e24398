/*
 * Builds a persistent stack from a chain of nodes that don't change once created, so Add and Pop
 * take constant time and leave earlier versions valid. A list holds just the reference to its
 * first node, and its enumerator follows the tails from there. Remove has to copy the nodes before
 * the match, while Skip and Pop reuse existing ones.
 */
using System.Collections;

namespace Tamsil.Collections;

/// <summary>An immutable stack. Versions share their common elements, and the newest element comes first.</summary>
public sealed class ImmutableLinkedList<T> : EnumerableValue<T>
{
    private static readonly ImmutableLinkedList<T> EmptyList = new(null);

    private readonly Node? _head;

    private ImmutableLinkedList(Node? head) => _head = head;

    private sealed record Node(T Value, Node? Tail);

    public static ImmutableLinkedList<T> Empty() => EmptyList;

    /// <summary>
    /// Tests the head instead of comparing with the shared empty instance, because popping the last
    /// element creates another empty list.
    /// </summary>
    public bool IsEmpty() => _head is null;

    public ImmutableLinkedList<T> Add(T value) => new(new(value, _head));

    public ImmutableLinkedList<T> Pop() =>
        new((_head ?? throw new InvalidOperationException("There is nothing on the list.")).Tail);

    /// <summary>Returns the list without the first equal element, or the same list if there is none.</summary>
    public ImmutableLinkedList<T> Remove(T value, IEqualityComparer<T>? comparer = null)
    {
        comparer ??= EqualityComparer<T>.Default;
        // The nodes before the match lead to it, so they have to be rebuilt. The stack yields
        // their values nearest first: removing 3 from 1, 2, 3, 4 puts 2 and then 1 in front of the
        // shared tail 4.
        Stack<T> earlierValues = [];
        for (var node = _head; node is not null; node = node.Tail)
        {
            if (comparer.Equals(value, node.Value))
                return new(earlierValues.Aggregate(node.Tail, static (tail, earlierValue) => new(earlierValue, tail)));
            earlierValues.Push(node.Value);
        }

        return this;
    }

    public ImmutableLinkedList<T> Skip(int count)
    {
        if (count <= 0)
            return this;
        var node = _head;
        for (; count > 0 && node is not null; count--)
            node = node.Tail;
        // Skipping the whole list or more gives the empty list, whereas Pop throws when nothing is
        // left.
        return node is null ? EmptyList : new(node);
    }

    public override IEnumerator<T> GetEnumerator() => new Enumerator(_head);

    private sealed class Enumerator(Node? next) : IEnumerator<T>
    {
        private Node? _current;

        public T Current =>
            (_current ?? throw new InvalidOperationException("MoveNext has to be called before Current.")).Value;

        object? IEnumerator.Current => Current;

        public bool MoveNext()
        {
            // At the end _current stays unchanged, so Current still returns the last element.
            if (next is null)
                return false;
            _current = next;
            next = next.Tail;
            return true;
        }

        /// <summary>Not supported. Get a new enumerator instead.</summary>
        public void Reset() => throw new NotImplementedException();

        public void Dispose() { }
    }
}

/// <summary>Converts other sequences to immutable lists.</summary>
public static class ImmutableLinkedListExtension
{
    /// <summary>Creates a list in reverse order.</summary>
    public static ImmutableLinkedList<T> ToReverseImmutableLinkedList<T>(this IEnumerable<T> enumerable) =>
        enumerable.Aggregate(ImmutableLinkedList<T>.Empty(), static (list, value) => list.Add(value));
}
