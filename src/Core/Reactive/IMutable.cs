namespace Orvo.Core;

/// <summary>The base of <see cref="IMutable{T}"/>, for code that doesn't know the type.</summary>
public interface IMutable;

/// <summary>A value that is changed by a function from the old to the new value.</summary>
public interface IMutable<T> : IMutable
{
    void Swap(Func<T, T> updateFunction);

    /// <summary>Changes the value. The completion runs when the change has taken effect.</summary>
    void Swap(Func<T, T> updateFunction, Action? completion);
}

/// <summary>A value that can be read, changed and observed.</summary>
public interface IMutableObservable<T> : IMutable<T>, IObservable<T>;
