using System.Diagnostics.Contracts;

namespace Orvo.Core.Immutable;

/// <summary>An immutable container of a value. A null reference means that there is no value, which can itself be
/// null.</summary>
public sealed class Ref<T>(T value) : IEquatable<Ref<T>>
{
    /// <summary>Changes a copy of the held value.</summary>
    public delegate void Mutator(ref T instance);

    public T Value => value;

    public static implicit operator Ref<T>(T value) => new(value);

    public static implicit operator T(Ref<T> reference) => reference.Value;

    [Pure]
    public Ref<T> Swap(Func<T, T> mutatorFunction) => new(mutatorFunction(value));

    [Pure]
    public Ref<T> Swap(Mutator mutator)
    {
        var copy = value;
        mutator(ref copy);
        return new(copy);
    }

    [Pure]
    public Ref<T> Reset(T newValue) => new(newValue);

    public bool Equals(Ref<T>? other) =>
        other is not null && (ReferenceEquals(this, other) || EqualityComparer<T>.Default.Equals(value, other.Value));

    public override bool Equals(object? obj) => Equals(obj as Ref<T>);

    public override int GetHashCode() => value is null ? 0 : value.GetHashCode();
}

public static class Ref
{
    public static Ref<T> Create<T>(T from) => new(from);

    /// <summary>Returns a null reference of the argument's type.</summary>
    public static Ref<T>? NullOfType<T>(T _) => null;
}
