/*
 * Makes changed versions of the trie by copying only the nodes from the root down to the changed
 * slot; all others are shared. Assoc and Dissoc recurse along the hash, three bits per level, and
 * hand back the same node if nothing changed, which each caller detects by reference. Build is the
 * exception: it fills new nodes in place through Add. Below the root a node holds at least two
 * pairs, counting its subtrees, because Split creates it with two and Prune dissolves it when one
 * is left.
 */
namespace Orvo.Core;

public sealed partial class PersistentTrie<TKey, TValue>
{
    public IAssocable<TKey, TValue> Assoc(TKey key, TValue value) => Assoc(new Pair(key, value, GetKeyHash(key)), 0);

    /// <summary>
    /// The cast holds because Prune keeps the root a node, and a root has no collisions.
    /// </summary>
    public IAssocable<TKey, TValue> Dissoc(TKey key) => (PersistentTrie<TKey, TValue>)Dissoc(key, GetKeyHash(key), 0);

    public static IAssocable<TKey, TValue> TrieFromRange(IEnumerable<KeyValuePair<TKey, TValue>> keyValues) =>
        Build(keyValues);

    private static PersistentTrie<TKey, TValue> Build(IEnumerable<KeyValuePair<TKey, TValue>> keyValues)
    {
        // The new root and the subtrees that Split creates belong to this call alone until it
        // returns, so Add may write to them. If a key occurs twice, the later value wins.
        PersistentTrie<TKey, TValue> root = new();
        foreach (var (key, value) in keyValues)
            root.Add(new Pair(key, value, GetKeyHash(key)), 0);
        return root;
    }

    /// <summary>Adds a pair to a node that isn't shared yet.</summary>
    private void Add(Pair pair, int shift)
    {
        var index = SlotOf(pair.Hash, shift);
        if (HasSubtreeAt(index))
        {
            var subtree = GetSubtree(index);
            // A collision node has a read-only array and no slots in use, so it is replaced by a
            // changed copy.
            if (subtree._collisions is null)
                subtree.Add(pair, shift + NodeShift);
            else
                _slots[index] = subtree.Assoc(pair, ShiftLimit);
        }
        else if (_slots[index] is null || GetPair(index).Key.Equals(pair.Key))
        {
            _slots[index] = pair;
        }
        else
        {
            _slots[index] = Split(GetPair(index), pair, shift + NodeShift);
            // Without this bit GetPair would treat the new subtree as a pair, since its cast isn't
            // checked.
            _subtreeMask |= (byte)(1 << index);
        }
    }

    private PersistentTrie<TKey, TValue> Assoc(Pair pair, int shift)
    {
        if (_collisions is not null)
            return AssocCollision(pair);
        var index = SlotOf(pair.Hash, shift);
        if (HasSubtreeAt(index))
        {
            var subtree = GetSubtree(index);
            var changed = subtree.Assoc(pair, shift + NodeShift);
            // An unchanged subtree means an unchanged map, so no node on the way up is copied.
            return ReferenceEquals(changed, subtree) ? this : WithSlot(index, changed, isSubtree: true);
        }

        if (_slots[index] is null)
            return WithSlot(index, pair, isSubtree: false);
        var stored = GetPair(index);
        // Different keys in one slot share the hash bits up to this level, so both move into a
        // subtree that looks at the next bits.
        if (!stored.Key.Equals(pair.Key))
            return WithSlot(index, Split(stored, pair, shift + NodeShift), isSubtree: true);
        return IsSame(pair.Value, stored.Value) ? this : WithSlot(index, pair, isSubtree: false);
    }

    private PersistentTrie<TKey, TValue> AssocCollision(Pair pair)
    {
        var index = IndexOf(_collisions!, pair.Key);
        if (index < 0)
            return new([.. _collisions!, pair]);
        if (IsSame(pair.Value, _collisions![index].Value))
            return this;
        Pair[] changed = [.. _collisions];
        changed[index] = pair;
        return new(changed);
    }

    /// <summary>Removes a key. Returns the node that replaces this one, or the single pair that is left of
    /// it.</summary>
    private object Dissoc(TKey key, int hash, int shift)
    {
        // A missing key gives the index -1, for which DissocCollision returns this node.
        if (_collisions is not null)
            return DissocCollision(IndexOf(_collisions, key));

        var index = SlotOf(hash, shift);
        if (HasSubtreeAt(index))
        {
            var subtree = GetSubtree(index);
            var changed = subtree.Dissoc(key, hash, shift + NodeShift);
            // The subtree may have shrunk to a single pair, which then takes its slot without the
            // subtree bit. Prune checks this node next, so a pair can rise several levels in one
            // removal.
            return ReferenceEquals(changed, subtree)
                ? this
                : Prune(shift, WithSlot(index, changed, changed is not Pair));
        }

        if (_slots[index] is null || !GetPair(index).Key.Equals(key))
            return this;
        return Prune(shift, WithSlot(index, null, isSubtree: false));
    }

    /// <summary>
    /// Of two pairs, 1 - index is the other one: removing index 0 leaves pair 1. It is returned
    /// bare, so a collision node never has fewer than two pairs.
    /// </summary>
    private object DissocCollision(int index) =>
        index < 0 ? this
        : _collisions!.Length == 2 ? _collisions[1 - index]
        : new PersistentTrie<TKey, TValue>([.. _collisions[..index], .. _collisions[(index + 1)..]]);

    /// <summary>Replaces a node with a single pair by that pair, except at the root.</summary>
    private static object Prune(int shift, PersistentTrie<TKey, TValue> node)
    {
        // The root has to stay a node even with one pair or none. A node with a subtree has at
        // least two pairs below it, so it can't shrink either.
        if (shift == 0 || node._subtreeMask != 0)
            return node;
        Pair? single = null;
        foreach (var slot in node._slots)
        {
            if (slot is Pair pair)
            {
                if (single is not null)
                    return node;
                single = pair;
            }
        }

        return single ?? (object)node;
    }

    /// <summary>Creates a subtree for two keys whose hashes begin alike.</summary>
    private static PersistentTrie<TKey, TValue> Split(Pair first, Pair second, int shift)
    {
        // At shift 30 all the used bits are equal, and only a list can hold both keys.
        if (shift >= ShiftLimit)
            return new([first, second]);
        PersistentTrie<TKey, TValue> node = new();
        var firstSlot = SlotOf(first.Hash, shift);
        var secondSlot = SlotOf(second.Hash, shift);
        // With the hashes 10 and 26, both keys get slot 2 at shift 0, so another level follows. At
        // shift 3 they get the slots 1 and 3, and the recursion ends.
        if (firstSlot == secondSlot)
        {
            node._slots[firstSlot] = Split(first, second, shift + NodeShift);
            node._subtreeMask = (byte)(1 << firstSlot);
        }
        else
        {
            node._slots[firstSlot] = first;
            node._slots[secondSlot] = second;
        }

        return node;
    }

    private PersistentTrie<TKey, TValue> WithSlot(int index, object? content, bool isSubtree)
    {
        // Copies the eight references but not the objects behind them, and drops collisions, so it
        // is only for nodes with slots.
        PersistentTrie<TKey, TValue> copy = new(this);
        copy._slots[index] = content;
        var bit = (byte)(1 << index);
        // The bit has to match the content, as the casts rely on it. For a pair in slot 2, the
        // mask 0b0101 becomes 0b0001.
        copy._subtreeMask = (byte)(isSubtree ? copy._subtreeMask | bit : copy._subtreeMask & ~bit);
        return copy;
    }

    /// <summary>Whether a value equals the stored one, so that the map can stay as it is. False for null, which is
    /// always stored again.</summary>
    private static bool IsSame(TValue value, TValue stored) => value is not null && value.Equals(stored);
}
