using System.Collections;

namespace Tamsil.Collections;

/// <summary>Wraps a collection with value equality, so that an observable doesn't change when it gets another
/// collection with equal elements.</summary>
public sealed record SequenceValue<T>(T Collection) where T : IEnumerable
{
    /// <summary>2³² divided by the golden ratio, which spreads hash codes evenly.</summary>
    private const long HashMultiplier = 2654435769;

    private static readonly int HashSeed = typeof(SequenceValue<T>).GetHashCode();

    private IEnumerable<object?> Elements =>
        Collection is null ? throw new ArgumentNullException(nameof(Collection)) : Collection.Cast<object?>();

    public bool Equals(SequenceValue<T>? other) => other is not null && Elements.SequenceEqual(other.Elements);

    public override int GetHashCode() => Elements.Aggregate(HashSeed, static (hash, element) =>
        unchecked((element?.GetHashCode() ?? 0) + (int)(hash * HashMultiplier >> 32)));
}

/// <summary>Wraps collections without naming their type.</summary>
public static class SequenceValue
{
    public static SequenceValue<T> From<T>(T items) where T : IEnumerable => new(items);
}
