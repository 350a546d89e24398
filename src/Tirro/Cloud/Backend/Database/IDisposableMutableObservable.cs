namespace Tamsil.Firebase;

/// <summary>An observable that can be set. Disposing it ends its connection to what it observes.</summary>
public interface IDisposableMutableObservable<T> : IMutableObservable<T>, IDisposable;

/// <summary>Makes another observable disposable: disposing this one runs all disposals that were registered with
/// it.</summary>
public sealed class DynamicDisposableMutableObservable<T>(IMutableObservable<T> inner)
    : DynamicDisposable, IDisposableMutableObservable<T>
{
    public T Value => inner.Value;

    public Action<T>? OnValueChanged
    {
        get => inner.OnValueChanged;
        set => inner.OnValueChanged = value;
    }

    public void Swap(Func<T, T> updateFunction) => inner.Swap(updateFunction);

    public void Swap(Func<T, T> updateFunction, Action? completion) => inner.Swap(updateFunction, completion);
}
