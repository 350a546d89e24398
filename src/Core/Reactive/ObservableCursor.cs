namespace Orvo.Core.Cursor;

/// <summary>Creates cursors from two functions. <see cref="ObservableExtension"/> has shorter forms.</summary>
public static class ObservableCursor
{
    public static IMutableObservable<TInner> FromGetterAndSetter<T, TInner>(
        IMutableObservable<T> outer, Func<T, TInner> accessor, Func<T, TInner, T> mutator) =>
        new MutableObservableCursor<TInner, T>(outer, accessor, mutator);
}
