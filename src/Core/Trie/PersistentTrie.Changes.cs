/*
 * Finds the differences between two versions of a map, and bases equality on them. Compare walks
 * two tries in step and skips each slot whose object both share, so the cost depends mostly on
 * what was changed and not on the size of the map. Where the shapes differ, CompareSets matches
 * the pairs by key. Other kinds of maps go through GenericChanges, which looks up each key. All
 * results are computed lazily while the caller enumerates them.
 */
using Orvo.Core.Immutable;

namespace Orvo.Core;

public sealed partial class PersistentTrie<TKey, TValue>
{
    // The hash code of an empty map. Any number will do.
    private const int EmptyHash = 1337;

    public IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> Changes(IAssocable<TKey, TValue> other) =>
        ReferenceEquals(other, this) ? []
        : other is PersistentTrie<TKey, TValue> trie ? Changes(trie)
        : GenericChanges(other);

    public IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> Changes(PersistentTrie<TKey, TValue> other) =>
        Compare(this, other);

    /// <summary>
    /// The other map has to have the same key and value types, or the cast throws. The Ref around a
    /// value keeps a stored null apart from a removal: the first is passed on as null, the second
    /// as Deleted.
    /// </summary>
    IEnumerable<KeyValuePair<object, object?>> IKeyValueChanges.Changes(IKeyValueChanges? other) =>
        (other is null ? ListEntries(this) : Changes((IAssocable<TKey, TValue>)other))
        .Select(static change => new KeyValuePair<object, object?>(
            change.Key, change.Value is null ? KeyValueChange.Deleted : change.Value.Value));

    /// <summary>
    /// Any stops at the first difference, so unequal maps are seldom compared to the end.
    /// </summary>
    public override bool Equals(object? other) =>
        ReferenceEquals(other, this) || other is IAssocable<TKey, TValue> map && !Changes(map).Any();

    /// <summary>
    /// XOR makes the order of the pairs irrelevant, which matters for collisions, whose order
    /// depends on the history. Each subtree mixes in EmptyHash again, so equal maps get equal codes
    /// only because the same keys produce the same nodes; Prune ensures this after removals.
    /// </summary>
    public override int GetHashCode()
    {
        var hash = EmptyHash;
        if (_collisions is not null)
        {
            foreach (var pair in _collisions)
                hash ^= HashOf(pair);
        }

        for (var i = 0; i < NodeSize; i++)
        {
            if (HasSubtreeAt(i))
                hash ^= GetSubtree(i).GetHashCode();
            else if (_slots[i] is not null)
                hash ^= HashOf(GetPair(i));
        }

        return hash;
    }

    private static int HashOf(Pair pair) => pair.Key.GetHashCode() ^ (pair.Value?.GetHashCode() ?? 0);

    private static IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> Compare(
        PersistentTrie<TKey, TValue> newer, PersistentTrie<TKey, TValue> older)
    {
        // Only nodes at the maximum depth have collisions, and both nodes are at the same depth.
        if (newer._collisions is not null)
        {
            foreach (var change in CompareSets(newer._collisions, older._collisions!))
                yield return change;
            yield break;
        }

        for (var i = 0; i < NodeSize; i++)
        {
            var newerSlot = newer._slots[i];
            var olderSlot = older._slots[i];
            // Versions share unchanged nodes and pairs, so one reference check can rule out a
            // whole subtree.
            if (ReferenceEquals(newerSlot, olderSlot))
                continue;
            // Two subtrees in the same slot are at the same depth, so their slots can be compared
            // in step again.
            if (newerSlot is PersistentTrie<TKey, TValue> newTrie && olderSlot is PersistentTrie<TKey, TValue> oldTrie)
            {
                foreach (var change in Compare(newTrie, oldTrie))
                    yield return change;
                continue;
            }

            // Here at least one side is empty or a single pair. If a slot went from a pair to a
            // subtree, the old pair is searched for among the new ones and isn't reported if it
            // only moved down.
            foreach (var change in CompareSets(PairsOf(newerSlot), PairsOf(olderSlot)))
                yield return change;
        }
    }

    /// <summary>Compares nodes of which at least one has few pairs: first those of the newer one in its order, then
    /// those that only the older one has.</summary>
    private static IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> CompareSets(
        IEnumerable<Pair> newer, IEnumerable<Pair> older)
    {
        // With a single newer pair and an older subtree, the order is that of the subtree.
        if (newer is Pair[] { Length: 1 } only && older is not Pair[] { Length: <= 1 })
        {
            var found = false;
            foreach (var pair in older)
            {
                var isSame = pair.Key.Equals(only[0].Key);
                found |= isSame;
                if (!isSame)
                    yield return new(pair.Key, null);
                else if (!IsEqual(only[0].Value, pair.Value))
                    yield return ToChange(only[0]);
            }

            if (!found)
                yield return ToChange(only[0]);
            yield break;
        }

        foreach (var pair in newer)
        {
            // A key is reported if it is new or its value differs. Null equals null here, so
            // storing null over null creates a new map but no change.
            if (Match(older, pair) is not { } before || !IsEqual(pair.Value, before.Value))
                yield return ToChange(pair);
        }

        foreach (var pair in older)
        {
            if (Match(newer, pair) is null)
                yield return new(pair.Key, null);
        }

        static Pair? Match(IEnumerable<Pair> pairs, Pair sought)
        {
            foreach (var pair in pairs)
            {
                if (pair.Key.Equals(sought.Key))
                    return pair;
            }

            return null;
        }
    }

    private static bool IsEqual(TValue newer, TValue older) => EqualityComparer<TValue>.Default.Equals(newer, older);

    /// <summary>
    /// The arrays for no pair and one pair let CompareSets recognize these cases by their type and
    /// length. A subtree is enumerated lazily, and again for each search.
    /// </summary>
    private static IEnumerable<Pair> PairsOf(object? slot) => slot switch
    {
        null => Array.Empty<Pair>(),
        Pair pair => new[] { pair },
        _ => ((PersistentTrie<TKey, TValue>)slot).EnumeratePairs(),
    };

    private IEnumerable<Pair> EnumeratePairs()
    {
        // Uses the enumerator directly to get the stored Pair objects, which the public one turns
        // into key-value pairs.
        for (Enumerator pairs = new(this); pairs.MoveNext();)
            yield return pairs.Pair!;
    }

    private static KeyValuePair<TKey, Ref<TValue>?> ToChange(Pair pair) => new(pair.Key, new Ref<TValue>(pair.Value));

    private static IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> ListEntries(PersistentTrie<TKey, TValue> map) =>
        map.Select(pair => new KeyValuePair<TKey, Ref<TValue>?>(pair.Key, new Ref<TValue>(pair.Value)));

    /// <summary>Compares with another kind of map by looking up each key on both sides.</summary>
    private IEnumerable<KeyValuePair<TKey, Ref<TValue>?>> GenericChanges(IAssocable<TKey, TValue> other)
    {
        foreach (var (key, value) in this)
        {
            // FindValue returns null only for a missing key. A key that is stored with a null
            // value still gives an entry, and its values are compared.
            if (other.FindValue(key) is not { } before || !IsEqual(value, before.Value))
                yield return new(key, new Ref<TValue>(value));
        }

        foreach (var (key, _) in other)
        {
            if (!ContainsKey(key))
                yield return new(key, null);
        }
    }
}
