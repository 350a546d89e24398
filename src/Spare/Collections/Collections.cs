namespace Tamsil.Extensions;

/// <summary>Other ways to look at a collection. Each reads it when it is asked.</summary>
public static class Collections
{
    public static Func<TKey, TValue> AsFunc<TKey, TValue>(this IReadOnlyDictionary<TKey, TValue> collection) =>
        key => collection[key];

    /// <summary>By place.</summary>
    public static Func<int, TValue> AsFunc<TValue>(this IEnumerable<TValue> collection) => collection.ElementAt;

    /// <summary>Over and over, until there is nothing left to repeat.</summary>
    public static IEnumerable<T> Cycle<T>(this IEnumerable<T> source)
    {
        while (source.Any())
        {
            foreach (var item in source)
                yield return item;
        }
    }

    public static IEnumerable<(T, U)> ToEnumerable<T, U>(this IEnumerable<IGrouping<T, U>> groups) =>
        groups.SelectMany(static group => group, static (group, item) => (group.Key, item));
}
