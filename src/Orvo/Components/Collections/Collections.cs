namespace Tamsil.Extensions;

/// Other ways to look at a collection. Each reads it when it is asked.
public static class Collections
{
    public static Func<TKey, TValue> AsFunc<TKey, TValue>(this IReadOnlyDictionary<TKey, TValue> collection) =>
        key => collection[key];

    /// By place.
    public static Func<int, TValue> AsFunc<TValue>(this IEnumerable<TValue> collection) => collection.ElementAt;

    /// Over and over, until there is nothing left to repeat.
    public static IEnumerable<T> Cycle<T>(this IEnumerable<T> source)
    {
        while (source.Any())
            foreach (var item in source)
                yield return item;
    }

    public static IEnumerable<(T, U)> ToEnumerable<T, U>(this IEnumerable<IGrouping<T, U>> groups) =>
        groups.SelectMany(static group => group, static (group, item) => (group.Key, item));
}
