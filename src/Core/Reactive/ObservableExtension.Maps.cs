using Orvo.Core.Cursor;
using Orvo.Core.Immutable;

namespace Orvo.Core;

/// <summary>Cursors into collections. Whether the observable may hold no map at all is left open in their signatures,
/// so that observables of both kinds fit.</summary>
public static partial class ObservableExtension
{
    /// <summary>One entry of a map. No reference means that there is none; writing none removes it.</summary>
    public static IMutableObservable<Ref<TValue>?> Cursor<TKey, TValue>(
#nullable disable annotations
        this IMutableObservable<IAssocable<TKey, TValue>> trie,
#nullable restore annotations
        TKey key) where TKey : IEquatable<TKey> =>
        key is null
            ? new MutableObservable<Ref<TValue>?>()
            : trie.CursorGetSet(
                map => map?.FindValue(key) is { Value: not null } pair ? new Ref<TValue>(pair.Value) : null,
                (map, entry) => entry is null
                    ? map?.Dissoc(key)
                    : (map ?? PersistentTrie<TKey, TValue>.Empty()).Assoc(key, entry.Value));

    /// <summary>The first element that satisfies the predicate.</summary>
    public static IMutableObservable<TValue> CursorByPredicate<TValue>(
        this IMutableObservable<IEnumerable<TValue>> sequence, Func<TValue, bool> predicate) => sequence.CursorGetSet(
        items =>
        {
            foreach (var item in items)
            {
                if (predicate(item))
                    return item;
            }

            throw new InvalidCursorException();
        },
        (items, replacement) =>
        {
            TValue[] copy = [.. items];
            copy[Array.FindIndex(copy, item => predicate(item))] = replacement;
            return copy;
        });

    /// <summary>The value under a key that may change; writes store under the current key.</summary>
    public static IMutableObservable<TValue?> CursorToValue<TKey, TValue>(
#nullable disable annotations
        this IMutableObservable<IAssocable<TKey, TValue>> assocable,
#nullable restore annotations
        IObservable<TKey> key, TValue? defaultValue = default)
        where TKey : IEquatable<TKey> =>
        assocable.WithNullFallback(PersistentTrie<TKey, TValue>.Empty())
            .ZipWith(key, (map, k) => (Map: map, Key: k), pair => pair.Map)
            .CursorGetSet(
                pair => TrieExtensions.From(pair.Key, pair.Map, defaultValue),
                (pair, value) => (pair.Map.Assoc(pair.Key, value!), pair.Key));

    public static IObservable<TValue?> CursorToValue<TKey, TValue>(
#nullable disable annotations
        this IObservable<IAssocable<TKey, TValue>> assocable,
#nullable restore annotations
        IObservable<TKey> key, TValue? defaultValue = default) =>
        assocable.ZipWith(key, (map, k) => TrieExtensions.From(k, map, defaultValue));
}
