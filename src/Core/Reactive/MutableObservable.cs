namespace Orvo.Core;

/// <summary>An observable for the root of the model. Changes wait in a queue, which <see
/// cref="MutableObservable.ApplyUpdateBatch"/> applies in passes. The handlers run once for each pass that has changed
/// the value.</summary>
public sealed class MutableObservable<T>(T defaultValue = default!) : IMutableObservable<T>, IUpdatable<T>, IBatched
{
    private readonly EqualityComparer<T> _comparer = EqualityComparer<T>.Default;
    private bool _didChange;

    /// <summary>The value without changes that are still queued.</summary>
    public T Value { get; private set; } = defaultValue;

    public Action<T>? OnValueChanged { get; set; }

    public void Swap(Func<T, T> updateFunction) => MutableObservable.Queue(this, updateFunction, null);

    public void Swap(Func<T, T> updateFunction, Action? didComplete) =>
        MutableObservable.Queue(this, updateFunction, didComplete);

    void IUpdatable<T>.Swap(ValueUpdate<T> update, Action? didComplete) =>
        MutableObservable.Queue(this, update, didComplete);

    void IBatched.Apply(object update)
    {
        var value = ValueUpdate<T>.Apply(update, Value);
        if (_comparer.Equals(Value, value))
            return;
        Value = value;
        _didChange = true;
    }

    void IBatched.Commit(ref ExceptionCollector exceptions)
    {
        if (!_didChange)
            return;
        OnValueChanged.InvokeAll(Value, ref exceptions);
        _didChange = false;
    }
}
