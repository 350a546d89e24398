using Orvo.Core.Immutable;

namespace Orvo.Core;

public static class TrieExtensions
{
    /// <summary>Returns the value of a key, or the default if the key, the map, the entry or the value is
    /// null.</summary>
    public static TValue? From<TKey, TValue>(
        TKey? key, IAssocable<TKey, TValue>? assocable, TValue? orValueIfMissing = default) =>
        key is not null && assocable?.FindValue(key) is { Value: { } value } ? value : orValueIfMissing;

    /// <summary>Returns the value of a key, which can be null, or the default if there is no entry.</summary>
    public static TValue? Get<TKey, TValue>(
        this IAssocable<TKey, TValue> assocable, TKey key, TValue? defaultValue = default) =>
        assocable.FindValue(key) is { } pair ? pair.Value : defaultValue;

    public static IAssocable<TKey, TValue> ToTrie<TKey, TValue>(this IEnumerable<KeyValuePair<TKey, TValue>> sequence)
        where TKey : IEquatable<TKey> =>
        PersistentTrie<TKey, TValue>.TrieFromRange(sequence);

    public static IAssocable<TKey, TValue> ToTrie<TKey, TValue, TSource>(
        this IEnumerable<TSource> sequence, Func<TSource, TKey> keySelector, Func<TSource, TValue> valueSelector)
        where TKey : IEquatable<TKey> =>
        sequence.Select(item => new KeyValuePair<TKey, TValue>(keySelector(item), valueSelector(item))).ToTrie();

    /// <summary>Changes, adds or removes an entry. Null means that there is none.</summary>
    public static IAssocable<TKey, TValue> Update<TKey, TValue>(
        this IAssocable<TKey, TValue>? assocable, TKey key, Func<Ref<TValue>?, Ref<TValue>?> updateFn)
        where TKey : IEquatable<TKey>
    {
        assocable ??= PersistentTrie<TKey, TValue>.Empty();
        var updated = updateFn(assocable.FindValue(key) is { } pair ? new Ref<TValue>(pair.Value) : null);
        return updated is null ? assocable.Dissoc(key) : assocable.Assoc(key, updated.Value);
    }

    /// <summary>Changes the value of a key, unless the key, the map, the entry or the value is null.</summary>
    public static IAssocable<TKey, TValue> UpdateIfExists<TKey, TValue>(
        this IAssocable<TKey, TValue> assocable, TKey key, Func<TValue, TValue> updateFn) =>
        key is not null && assocable?.FindValue(key) is { Value: { } value }
            ? assocable.Assoc(key, updateFn(value))
            : assocable!;
}
