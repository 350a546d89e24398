namespace Orvo.Core;

/// <summary>A function from the old to the new value that waits in the update batch. Each cursor on the way to the root
/// wraps the update of the cursor below in another one. Such an object takes less memory than a lambda.</summary>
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
