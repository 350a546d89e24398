using Orvo.Core.Cursor;
using Orvo.Core.Immutable;

namespace Orvo.Core;

// Without nullable annotations, the same method accepts maps that can be null and maps that can't.
public static partial class ObservableExtension
{
    /// <summary>Creates a cursor for an entry of a map. Null means that there is no entry, and removes it when
    /// set.</summary>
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

    /// <summary>Creates a cursor for the first element that matches the predicate.</summary>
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

    /// <summary>Creates a cursor for the value of a key that can change. Changes are stored under the current
    /// key.</summary>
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
