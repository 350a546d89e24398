using Tamsil.Collections;

namespace ContentBuilder.Course;

/// <summary>Combines lists, for the nested loops of the topics.</summary>
internal static class Sequences
{
    private const int TooMany = 3;

    /// <summary>Repeats the values endlessly.</summary>
    public static IEnumerable<T> Cycle<T>(IEnumerable<T> values)
    {
        while (values.Any())
        {
            foreach (var value in values)
                yield return value;
        }
    }

    /// <summary>Returns a pair for each element of the longer list. The shorter one is repeated.</summary>
    public static IEnumerable<(A, B)> Distribute<A, B>(IReadOnlyCollection<A> e1, IReadOnlyCollection<B> e2) =>
        Cycle(e1).Zip(Cycle(e2)).Take(Math.Max(e1.Count, e2.Count));

    public static IEnumerable<(A, B, C)> Distribute<A, B, C>(
        IReadOnlyCollection<A> e1, IReadOnlyCollection<B> e2, IReadOnlyCollection<C> e3) =>
        Cycle(e1).Zip(Cycle(e2), Cycle(e3)).Take(Math.Max(Math.Max(e1.Count, e2.Count), e3.Count));

    /// <summary>Returns all sequences of this length. The first element changes slowest.</summary>
    public static IEnumerable<IEnumerable<T>> Combinations<T>(
        int length, IEnumerable<T> options, bool allowMultipleOccurrences) =>
        length < 1 ? [[]]
        : from chosen in Combinations(length - 1, options, allowMultipleOccurrences)
          from option in options
          where allowMultipleOccurrences || !chosen.Contains(option)
          select chosen.Append(option);

    /// <summary>Returns the runs of equal elements, each with its length.</summary>
    public static IEnumerable<(int Count, T Element)> RunLengths<T>(IEnumerable<T> values)
    {
        List<(int Count, T Element)> runs = [];
        foreach (var value in values)
        {
            if (runs.Count > 0 && EqualityComparer<T>.Default.Equals(runs[^1].Element, value))
                runs[^1] = (runs[^1].Count + 1, value);
            else
                runs.Add((1, value));
        }

        return runs;
    }

    public static bool RunLengthsBelow3<T>(IEnumerable<T> values) =>
        RunLengths(values).All(static run => run.Count < TooMany);

    public static IEnumerable<T> RepeatElements<T>(IEnumerable<T> values) =>
        values.SelectMany(static value => new[] { value, value });

    public static IEnumerable<T> Flatten<T>(params IEnumerable<IEnumerable<T>> sequences) =>
        sequences.SelectMany(static sequence => sequence);

    /// <summary>Wraps a list so that it equals any other list with the same elements.</summary>
    public static ReadOnlyListValue<T>? AsValue<T>(IReadOnlyList<T>? values) => values is null ? null : new(values);
}
