namespace Orvo.Core;

/// The batched observable. It holds the root of the model: swaps take effect with the next pass of the update batch,
/// and its handlers run once for each pass that changed it.
public sealed class MutableObservable<T> : IMutableObservable<T>
{
    private readonly EqualityComparer<T> _comparer = EqualityComparer<T>.Default;
    private readonly Action _commit;
    private bool _didChange;

    public MutableObservable(T defaultValue = default!)
    {
        Value = defaultValue;
        _commit = Commit;
    }

    /// As last applied; a swap that is still queued is not seen.
    public T Value { get; private set; }

    public Action<T>? OnValueChanged { get; set; }

    public void Swap(Func<T, T> updateFunction) => Swap(updateFunction, null);

    public void Swap(Func<T, T> updateFunction, Action? didComplete)
    {
        if (didComplete is not null)
            MutableObservable.AddCompletion(didComplete);
        MutableObservable.Queue(() => Apply(updateFunction), _commit);
    }

    private void Apply(Func<T, T> updateFunction)
    {
        var value = updateFunction(Value);
        if (_comparer.Equals(Value, value))
            return;
        Value = value;
        _didChange = true;
    }

    private void Commit()
    {
        if (!_didChange)
            return;
        try
        {
            OnValueChanged?.Invoke(Value);
        }
        finally
        {
            _didChange = false;
        }
    }
}
