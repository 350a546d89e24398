namespace Orvo.Core;

/// <summary>Records all values, and passes them to each new handler. If duplicates aren't allowed, a value that equals
/// the one before is ignored, and so is a first value that is the type's default.</summary>
public sealed class ReplayingObservable<T>(bool allowDuplicates) : IObservable<T>
{
    private readonly List<T> _replay = [];
    private Action<T>? _onValueChanged;
    private T _value = default!;

    public T Value
    {
        get => _value;
        set
        {
            if (!allowDuplicates && EqualityComparer<T>.Default.Equals(value, _value))
                return;
            _value = value;
            _replay.Add(value);
            _onValueChanged.InvokeAll(value);
        }
    }

    public Action<T>? OnValueChanged
    {
        get => _onValueChanged;
        set
        {
            // Removing the current handlers leaves the new ones. If a handler was unsubscribed, Remove finds no match
            // and returns the delegate unchanged, so nothing is replayed.
            var added = (Action<T>?)Delegate.Remove(value, _onValueChanged);
            if (_onValueChanged is null || added != value)
                Replay(added);
            _onValueChanged = value;
        }
    }

    private void Replay(Action<T>? newSubscriber)
    {
        if (newSubscriber is null)
            return;
        foreach (var value in _replay)
            newSubscriber(value);
    }
}
