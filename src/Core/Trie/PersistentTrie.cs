using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Orvo.Core;

/// <summary>The immutable map of all keyed collections in the model. Each object is a node of a hash trie: three bits
/// of a key's hash select one of eight slots, which is empty or has a pair or a subtree. Versions share all unchanged
/// nodes.</summary>
public sealed partial class PersistentTrie<TKey, TValue> : IAssocable<TKey, TValue> where TKey : IEquatable<TKey>
{
    /// <summary>The number of bits that each level uses.</summary>
    private const int NodeShift = 3;

    /// <summary>The number of bits of a hash that are used. Keys that have all these bits in common are stored in one
    /// node.</summary>
    private const int ShiftLimit = 30;
    private const int NodeSize = 8;

    private Slots _slots;

    /// <summary>Bit i is set when slot i holds a subtree.</summary>
    private byte _subtreeMask;

    /// <summary>The pairs of a node at the maximum depth, whose hashes are equal as far as they are used.</summary>
    private readonly Pair[]? _collisions;

    public PersistentTrie() { }

    private PersistentTrie(Pair[] collisions) => _collisions = collisions;

    private PersistentTrie(PersistentTrie<TKey, TValue> shallowClone)
    {
        _slots = shallowClone._slots;
        _subtreeMask = shallowClone._subtreeMask;
    }

    /// <summary>An array within the node, which needs no object of its own.</summary>
    [InlineArray(NodeSize)]
    private struct Slots
    {
        private object? _first;
    }

    /// <summary>An entry, with the hash of its key.</summary>
    private sealed class Pair(TKey key, TValue value, int hash)
    {
        public TKey Key => key;
        public TValue Value => value;
        public int Hash => hash;
        public KeyValuePair<TKey, TValue> Content => new(key, value);
    }

    public Type TypeOfKey => typeof(TKey);

    public Type TypeOfValue => typeof(TValue);

    /// <summary>The number of pairs. Takes linear time.</summary>
    public int Count
    {
        get
        {
            if (_collisions is not null)
                return _collisions.Length;
            var count = 0;
            for (var i = 0; i < NodeSize; i++)
            {
                if (HasSubtreeAt(i))
                    count += GetSubtree(i).Count;
                else if (_slots[i] is not null)
                    count++;
            }

            return count;
        }
    }

    public IEnumerable<TKey> Keys => this.Select(pair => pair.Key);

    public IEnumerable<TValue> Values => this.Select(pair => pair.Value);

    public TValue this[TKey key] =>
        Find(key) is { } pair ? pair.Value : throw new KeyNotFoundException($"Key {key} not found in trie");

    public static PersistentTrie<TKey, TValue> Empty() => new();

    public static implicit operator PersistentTrie<TKey, TValue>(Dictionary<TKey, TValue> from) => Build(from);

    public KeyValuePair<TKey, TValue>? FindValue(TKey key) => Find(key)?.Content;

    public bool ContainsKey(TKey key) => Find(key) is not null;

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        var pair = Find(key);
        value = pair is null ? default : pair.Value;
        return pair is not null;
    }

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => new Enumerator(this);

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    // The factor spreads small numbers over all bits.
    private static int GetKeyHash(TKey key) =>
        unchecked((key is string text ? TextHash.Of(text) : key.GetHashCode()) * (int)0x9E3779B1);

    private static int SlotOf(int hash, int shift) => hash >> shift & NodeSize - 1;

    private bool HasSubtreeAt(int index) => (_subtreeMask >> index & 1) != 0;

    private PersistentTrie<TKey, TValue> GetSubtree(int index) =>
        Unsafe.As<PersistentTrie<TKey, TValue>>(_slots[index])!;

    private Pair GetPair(int index) => Unsafe.As<Pair>(_slots[index])!;

    private Pair? Find(TKey key)
    {
        var hash = GetKeyHash(key);
        var node = this;
        for (var shift = 0; node._collisions is null; shift += NodeShift)
        {
            var index = SlotOf(hash, shift);
            if (!node.HasSubtreeAt(index))
            {
                var pair = Unsafe.As<Pair?>(node._slots[index]);
                return pair is not null && pair.Hash == hash && pair.Key.Equals(key) ? pair : null;
            }

            node = node.GetSubtree(index);
        }

        var collisionIndex = IndexOf(node._collisions, key);
        return collisionIndex < 0 ? null : node._collisions[collisionIndex];
    }

    /// <summary>Returns the index of a key. A loop, because a lambda would allocate at every look-up.</summary>
    private static int IndexOf(Pair[] pairs, TKey key)
    {
        for (var i = 0; i < pairs.Length; i++)
        {
            if (pairs[i].Key.Equals(key))
                return i;
        }

        return -1;
    }
}
