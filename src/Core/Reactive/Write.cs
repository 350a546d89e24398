namespace Orvo.Core;

/// <summary>A queued change. Each cursor on the way to the root wraps the change of the one below, which needs one
/// object instead of the two of a lambda.</summary>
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
