namespace Orvo.Core;

public interface IMutable;

/// A value that is changed only by handing it a function from the old value to the new one.
public interface IMutable<T> : IMutable
{
    void Swap(Func<T, T> updateFunction);

    /// The completion runs once the swap has taken effect.
    void Swap(Func<T, T> updateFunction, Action? completion);
}

public interface IMutableObservable<T> : IMutable<T>, IObservable<T>;
