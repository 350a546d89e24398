namespace Orvo.Core;

/// <summary>A function from the old to the new value that waits to be applied. A cursor changes a part of a larger
/// value, so it wraps the update of the part in one of the whole, and so on up to the root of the model. Such an object
/// takes less memory than a lambda.</summary>
internal abstract class ValueUpdate<T>
{
    public abstract T Apply(T value);

    /// <summary>Applies an update, which is a <see cref="ValueUpdate{T}"/> or the caller's function.</summary>
    public static T Apply(object update, T value) =>
        update is ValueUpdate<T> typedUpdate ? typedUpdate.Apply(value) : ((Func<T, T>)update)(value);
}

/// <summary>An observable that accepts <see cref="ValueUpdate{T}"/> objects.</summary>
internal interface IUpdatable<T>
{
    void Swap(ValueUpdate<T> update, Action? didComplete);
}
