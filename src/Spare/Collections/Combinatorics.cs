namespace Tamsil.Theory;

/// <summary>Enumerates pairs and combinations of elements, in the order of their sources.</summary>
public static class Combinatorics
{
    /// <summary>Returns the pairs of each element with all later ones.</summary>
    public static IEnumerable<(T, T)> AllPairs<T>(IEnumerable<T> collection) =>
        AllPairs(collection, static (a, b) => (a, b));

    public static IEnumerable<R> AllPairs<T, R>(IEnumerable<T> collection, Func<T, T, R> resultSelector) =>
        collection.SelectMany((_, i) => collection.Skip(i + 1), resultSelector);

    public static IEnumerable<(A, B)> CartesianProduct<A, B>(IEnumerable<A> a, IEnumerable<B> b) =>
        CartesianProduct(a, b, static (x, y) => (x, y));

    public static IEnumerable<R> CartesianProduct<A, B, R>(
        IEnumerable<A> a, IEnumerable<B> b, Func<A, B, R> resultSelector) =>
        a.SelectMany(_ => b, resultSelector);

    /// <summary>Returns all combinations of this length, with repetitions. The first position changes
    /// slowest.</summary>
    public static IEnumerable<IEnumerable<T>> CartesianCombinations<T>(IEnumerable<T> options, int number) =>
        number < 2
            ? options.Select(static option => (IEnumerable<T>)[option])
            : CartesianProduct(
                CartesianCombinations(options, number - 1), options,
                static (combination, option) => combination.Append(option));
}
