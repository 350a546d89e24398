using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Backend;

/// <summary>A queue that serves the key with the least used time first. Keys are nested, such as address, account and
/// device: first an address is chosen, then an account there, and so on. Unused time isn't saved up. Not
/// thread-safe.</summary>
internal sealed class FairQueue<T>
{
    private readonly Node _root = new(null, "");

    public bool IsEmpty => !_root.HasItems;

    public void Enqueue(T item, params ReadOnlySpan<object> keys)
    {
        var node = _root;
        foreach (var key in keys)
            node = node.GetOrAddChild(key);
        node.Items.Enqueue(item);
        node.BeginWaiting();
    }

    /// <summary>Removes the next item. Returns false if the queue is empty.</summary>
    public bool TryDequeue([MaybeNullWhen(false)] out T item)
    {
        var node = _root;
        while (node.FirstChild is { } child)
            node = child;
        if (!node.Items.TryDequeue(out item))
            return false;
        node.EndWaiting();
        return true;
    }

    /// <summary>Counts the time that an item has used. Must be called after each one.</summary>
    /// <param name="ticks">The used time in ticks of <see cref="Stopwatch"/>.</param>
    public void Charge(long ticks, params ReadOnlySpan<object> keys)
    {
        var node = _root;
        foreach (var key in keys)
            node = node.Charge(node.GetOrAddChild(key), ticks);
    }

    /// <summary>A key with its items, or with the keys inside it.</summary>
    private sealed class Node(Node? parent, object key) : IComparable<Node>
    {
        /// <summary>The advantage of a new key over those that are always busy: enough for a few small calls.</summary>
        private static readonly long HeadStart = Stopwatch.Frequency / 1000;

        private readonly Node? _parent = parent;
        private readonly object _key = key;
        private readonly Dictionary<object, Node> _children = [];
        private readonly SortedSet<Node> _waiting = [];

        /// <summary>Children without items that have used more than the fair share. Those that have used less are
        /// removed.</summary>
        private readonly SortedSet<Node> _resting = [];

        /// <summary>The time that a constantly waiting child would have used by now.</summary>
        private long _fairShare;
        private long _lastOrder;
        private long _used;

        /// <summary>Among children that have used the same time, the lowest order is first.</summary>
        private long _order;

        public Queue<T> Items { get; } = [];

        public bool HasItems => Items.Count > 0 || _waiting.Count > 0;

        public Node? FirstChild => _waiting.Min;

        /// <summary>Returns the node of a key, which is created if it has none yet.</summary>
        public Node GetOrAddChild(object childKey) => _children.TryGetValue(childKey, out var child) ? child
            : _children[childKey] = new(this, childKey) { _used = _fairShare - HeadStart, _order = ++_lastOrder };

        public void BeginWaiting()
        {
            for (var node = this; node is { _parent: { } above } && !above._waiting.Contains(node); node = above)
            {
                above._resting.Remove(node);
                node._order = ++above._lastOrder;
                above._waiting.Add(node);
            }
        }

        /// <summary>Called after an item was removed. Puts the node behind others that have used the same
        /// time.</summary>
        public void EndWaiting()
        {
            for (var node = this; node is { _parent: { } above }; node = above)
            {
                above._waiting.Remove(node);
                node._order = ++above._lastOrder;
                (node.HasItems ? above._waiting : above._resting).Add(node);
            }
        }

        /// <summary>Counts the time that a child has used, and returns the child.</summary>
        public Node Charge(Node child, long ticks)
        {
            var isWaiting = _waiting.Remove(child);
            _resting.Remove(child);
            child._used += ticks;
            (isWaiting ? _waiting : _resting).Add(child);
            _fairShare += ticks / (1 + _waiting.Count);
            while (_resting.Min is { } rested && rested._used <= _fairShare)
            {
                _resting.Remove(rested);
                _children.Remove(rested._key);
            }

            return child;
        }

        public int CompareTo(Node? other) => (_used, _order).CompareTo((other!._used, other._order));
    }
}
