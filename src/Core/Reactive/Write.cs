namespace Orvo.Core;

/// <summary>A function from the old to the new value that waits in the update batch. Each cursor on the way to the root
/// wraps the update of the cursor below in another one. Such an object takes less memory than a lambda.</summary>
internal abstract class Write<T>
{
    public abstract T Apply(T value);

    /// <summary>Applies an update, which is a <see cref="Write{T}"/> or the caller's function.</summary>
    public static T Apply(object update, T value) =>
        update is Write<T> write ? write.Apply(value) : ((Func<T, T>)update)(value);
}

/// <summary>An observable that accepts <see cref="Write{T}"/> objects.</summary>
internal interface IWritable<T>
{
    void Swap(Write<T> write, Action? didComplete);
}
