namespace Orvo.Core;

public interface IMutable;

/// <summary>A value that is changed only by handing it a function from the old value to the new one.</summary>
public interface IMutable<T> : IMutable
{
    void Swap(Func<T, T> updateFunction);

    /// <summary>The completion runs once the swap has taken effect.</summary>
    void Swap(Func<T, T> updateFunction, Action? completion);
}

public interface IMutableObservable<T> : IMutable<T>, IObservable<T>;
