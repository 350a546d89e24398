namespace Tamsil.Extensions;

/// <summary>Converts collections to functions and sequences without copying them.</summary>
public static class Collections
{
    public static Func<TKey, TValue> AsFunc<TKey, TValue>(this IReadOnlyDictionary<TKey, TValue> collection) =>
        key => collection[key];

    /// <summary>Returns a function from an index to its element.</summary>
    public static Func<int, TValue> AsFunc<TValue>(this IEnumerable<TValue> collection) => collection.ElementAt;

    /// <summary>Repeats a sequence endlessly. Ends if it is empty.</summary>
    public static IEnumerable<T> Cycle<T>(this IEnumerable<T> source)
    {
        while (source.Any())
        {
            foreach (var item in source)
                yield return item;
        }
    }

    /// <summary>Returns each element with the key of its group.</summary>
    public static IEnumerable<(T, U)> ToEnumerable<T, U>(this IEnumerable<IGrouping<T, U>> groups) =>
        groups.SelectMany(static group => group, static (group, item) => (group.Key, item));
}
