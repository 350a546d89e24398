namespace Orvo.Core.Extensions.Collections;

/// <summary>Shortcuts for collections, and for dictionaries with default values.</summary>
public static class Extensions
{
    public static bool IsEmpty<T>(this IEnumerable<T> sequence) => !sequence.Any();

    public static bool IsEmpty<T>(this IList<T> list) => list.Count == 0;

    public static bool IsNullOrEmpty<T>(this IList<T>? list) => list is null || list.Count == 0;

    public static bool ContainsAll<T>(this ICollection<T> collection, IEnumerable<T> items) =>
        items.All(collection.Contains);

    public static bool ContainsAny<T>(this ICollection<T> collection, IEnumerable<T> items) =>
        items.Any(collection.Contains);

    /// <summary>Returns a sorted copy.</summary>
    public static IEnumerable<T> Sorted<T>(this IEnumerable<T> sequence)
    {
        List<T> copy = [.. sequence];
        copy.Sort();
        return copy;
    }

    /// <summary>Returns the value of a key. If it is missing, adds a new one.</summary>
    public static V GetOrDefault<K, V>(this IDictionary<K, V> map, K key) where V : new() =>
        map.TryGetValue(key, out var value) ? value : map[key] = new V();

    /// <summary>Returns the value of a key. If it is missing, adds the default.</summary>
    public static V GetOrDefault<K, V>(this IDictionary<K, V> map, K key, V defaultValue) =>
        map.TryGetValue(key, out var value) ? value : map[key] = defaultValue;

    /// <summary>Copies all pairs of another dictionary into this one. They replace those with the same keys.</summary>
    public static void Add<K, V>(this IDictionary<K, V> lhs, IEnumerable<KeyValuePair<K, V>> rhs)
    {
        foreach (var (key, value) in rhs)
            lhs[key] = value;
    }

    /// <summary>Returns a dictionary from values to keys. Of several keys with the same value it has the last
    /// one.</summary>
    public static Dictionary<V, K> Reversed<K, V>(this IEnumerable<KeyValuePair<K, V>> map) where V : notnull
    {
        Dictionary<V, K> reversed = [];
        foreach (var (key, value) in map)
            reversed[value] = key;
        return reversed;
    }

    public static ILookup<K, V> ToLookup<K, V>(this IEnumerable<KeyValuePair<K, V>> map) =>
        map.ToLookup(pair => pair.Key, pair => pair.Value);

    public static ILookup<K, V> EmptyToLookup<K, V>() where K : notnull => new Dictionary<K, V>().ToLookup();

    /// <summary>Returns all intermediate results of an aggregation, without the seed.</summary>
    public static IEnumerable<R> Accumulate<S, R>(this IEnumerable<S> source, R seed, Func<R, S, R> function)
    {
        var accumulator = seed;
        foreach (var item in source)
            yield return accumulator = function(accumulator, item);
    }

    /// <summary>Returns all intermediate results of an aggregation, which starts with the first element.</summary>
    public static IEnumerable<T> Accumulate<T>(this IEnumerable<T> source, Func<T, T, T> function) =>
        source.Skip(1).Accumulate(source.First(), function);
}
