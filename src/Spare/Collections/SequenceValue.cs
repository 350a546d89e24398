using System.Collections;

namespace Tamsil.Collections;

/// <summary>Wraps a collection so that another one with equal elements is the same value: an observable that gets it
/// tells nobody.</summary>
public sealed record SequenceValue<T>(T Collection) where T : IEnumerable
{
    private const long Spread = 2654435769;

    private static readonly int HashSeed = typeof(SequenceValue<T>).GetHashCode();

    private IEnumerable<object?> Elements =>
        Collection is null ? throw new ArgumentNullException(nameof(Collection)) : Collection.Cast<object?>();

    public bool Equals(SequenceValue<T>? other) => other is not null && Elements.SequenceEqual(other.Elements);

    public override int GetHashCode() => Elements.Aggregate(
        HashSeed, static (hash, element) => unchecked((element?.GetHashCode() ?? 0) + (int)(hash * Spread >> 32)));
}

public static class SequenceValue
{
    public static SequenceValue<T> From<T>(T items) where T : IEnumerable => new(items);
}
