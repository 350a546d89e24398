/*
 * Compares two values regardless of their order, with the operators and the untyped Equals all
 * leading to the typed one.
 */
namespace Orvo.Core.Container;

/// <summary>A pair that equals the same pair in reverse order.</summary>
public class UnorderedPair<T>(T item1, T item2) : IEquatable<UnorderedPair<T>> where T : notnull
{
    public T Item1 => item1;
    public T Item2 => item2;

    public static bool operator ==(UnorderedPair<T>? left, UnorderedPair<T>? right) =>
        left is null ? right is null : left.Equals(right);

    public static bool operator !=(UnorderedPair<T>? left, UnorderedPair<T>? right) => !(left == right);

    public bool Equals(UnorderedPair<T>? other) => other is not null &&
        (
            Item1.Equals(other.Item1) && Item2.Equals(other.Item2)
                || Item1.Equals(other.Item2) && Item2.Equals(other.Item1));

    public override bool Equals(object? obj) => Equals(obj as UnorderedPair<T>);

    /// <summary>
    /// Equal pairs need equal hash codes, and a sum doesn't depend on the order: (3, 5) and (5, 3)
    /// both give 8. Large sums wrap around instead of throwing.
    /// </summary>
    public override int GetHashCode() => unchecked(Item1.GetHashCode() + Item2.GetHashCode());
}
