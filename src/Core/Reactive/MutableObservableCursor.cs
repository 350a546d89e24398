namespace Orvo.Core;

/// <summary>An observable for one part of a larger value, through which that part can be changed. A change is passed on
/// to the root of the model, where the larger values are created anew.</summary>
public sealed class MutableObservableCursor<T, TOuter>(
    IMutableObservable<TOuter> outer, Func<TOuter, T> accessor, Func<TOuter, T, TOuter> mutator)
    : ComputedObservable<T, TOuter>(outer, accessor), IMutableObservable<T>, IUpdatable<T>
{
    public void Swap(Func<T, T> updateFunction) => PassToOuter(updateFunction, null);

    public void Swap(Func<T, T> updateFunction, Action? didComplete) => PassToOuter(updateFunction, didComplete);

    void IUpdatable<T>.Swap(ValueUpdate<T> update, Action? didComplete) => PassToOuter(update, didComplete);

    private void PassToOuter(object update, Action? didComplete)
    {
        OuterUpdate outerUpdate = new(this, update);
        if (outer is IUpdatable<TOuter> next)
            next.Swap(outerUpdate, didComplete);
        else
            outer.Swap(outerUpdate.Apply, didComplete);
    }

    private TOuter Rebuild(TOuter value, object update)
    {
        var before = Accessor(value);
        var after = ValueUpdate<T>.Apply(update, before);
        return EqCmp.Equals(before, after) ? value : mutator(value, after);
    }

    private sealed class OuterUpdate(MutableObservableCursor<T, TOuter> cursor, object update) : ValueUpdate<TOuter>
    {
        public override TOuter Apply(TOuter value) => cursor.Rebuild(value, update);
    }
}
