namespace Orvo.Core;

/// <summary>A writable projection. A change is passed to the root, and creates new values on the way back.</summary>
public sealed class MutableObservableCursor<T, TOuter>(
    IMutableObservable<TOuter> outer, Func<TOuter, T> accessor, Func<TOuter, T, TOuter> mutator)
    : ComputedObservable<T, TOuter>(outer, accessor), IMutableObservable<T>, IWritable<T>
{
    public void Swap(Func<T, T> updateFunction) => Climb(updateFunction, null);

    public void Swap(Func<T, T> updateFunction, Action? didComplete) => Climb(updateFunction, didComplete);

    void IWritable<T>.Swap(Write<T> write, Action? didComplete) => Climb(write, didComplete);

    private void Climb(object update, Action? didComplete)
    {
        Step step = new(this, update);
        if (outer is IWritable<TOuter> next)
            next.Swap(step, didComplete);
        else
            outer.Swap(step.Apply, didComplete);
    }

    private TOuter Rebuild(TOuter value, object update)
    {
        var before = Accessor(value);
        var after = Write<T>.Apply(update, before);
        return EqCmp.Equals(before, after) ? value : mutator(value, after);
    }

    private sealed class Step(MutableObservableCursor<T, TOuter> cursor, object update) : Write<TOuter>
    {
        public override TOuter Apply(TOuter value) => cursor.Rebuild(value, update);
    }
}
