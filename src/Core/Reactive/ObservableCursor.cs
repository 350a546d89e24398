namespace Orvo.Core.Cursor;

/// <summary>Creates writable projections, as <see cref="ObservableExtension"/> does in shorter forms.</summary>
public static class ObservableCursor
{
    public static IMutableObservable<TInner> FromGetterAndSetter<T, TInner>(
        IMutableObservable<T> outer, Func<T, TInner> accessor, Func<T, TInner, T> mutator) =>
        new MutableObservableCursor<TInner, T>(outer, accessor, mutator);
}
