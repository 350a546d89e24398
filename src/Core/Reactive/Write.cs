namespace Orvo.Core;

/// <summary>What is to be done to a value when its turn comes. Each cursor on the way to the root wraps the write of
/// the one below, which takes one object; a function that captures as much takes two.</summary>
internal abstract class Write<T>
{
    public abstract T Apply(T value);

    /// <summary>The update is such a write, or the caller's function at the bottom of it.</summary>
    public static T Apply(object update, T value) =>
        update is Write<T> write ? write.Apply(value) : ((Func<T, T>)update)(value);
}

/// <summary>An observable that takes writes as they are.</summary>
internal interface IWritable<T>
{
    void Swap(Write<T> write, Action? didComplete);
}
