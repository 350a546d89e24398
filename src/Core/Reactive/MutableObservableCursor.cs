namespace Orvo.Core;

/// A writable projection. A write travels to the root as a function that rebuilds every value on the way.
public sealed class MutableObservableCursor<T, TOuter>(
    IMutableObservable<TOuter> outer, Func<TOuter, T> accessor, Func<TOuter, T, TOuter> mutator)
    : ComputedObservable<T, TOuter>(outer, accessor), IMutableObservable<T>
{
    public void Swap(Func<T, T> updateFunction) => Swap(updateFunction, null);

    public void Swap(Func<T, T> updateFunction, Action? didComplete) => outer.Swap(
        value =>
        {
            var before = Accessor(value);
            var after = updateFunction(before);
            return EqCmp.Equals(before, after) ? value : mutator(value, after);
        },
        didComplete);
}
