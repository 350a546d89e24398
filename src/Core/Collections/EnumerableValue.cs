using System.Collections;

namespace Tamsil.Collections;

/// <summary>A sequence with value equality: it equals any other with equal elements in the same order.</summary>
public abstract class EnumerableValue<T> : IEnumerable<T>, IEquatable<EnumerableValue<T>>
{
    public override bool Equals(object? obj) => obj is EnumerableValue<T> other && other.Equals(this);

    public override int GetHashCode() => this.Aggregate(typeof(EnumerableValue<T>).GetHashCode(), HashCode.Combine);

    public abstract IEnumerator<T> GetEnumerator();

    public virtual bool Equals(EnumerableValue<T>? other) =>
        other is not null && (ReferenceEquals(this, other) || this.SequenceEqual(other));

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>A list with value equality.</summary>
public sealed class ReadOnlyListValue<T>(IReadOnlyList<T> values) : EnumerableValue<T>, IReadOnlyList<T>
{
    public int Count => values.Count;

    public T this[int index] => values[index];

    public override IEnumerator<T> GetEnumerator() => values.GetEnumerator();
}
