namespace Orvo.Core;

/// <summary>Records all values, and passes them to each new handler. Without duplicates, a first value that is the
/// type's default isn't recorded either.</summary>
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
            // Finds the new handlers by removing the current ones. If one was removed, nothing is left.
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
