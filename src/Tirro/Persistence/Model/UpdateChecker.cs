namespace Orvo.Persistence;

/// Passes on what differs from the value before. The first value can be taken as known.
internal sealed class UpdateChecker(Action<object?> onChange, bool isFirstKnown)
{
    private object? _previousValue;
    private bool _isFirst = isFirstKnown;

    public void CheckUpdate(object? value)
    {
        if (!_isFirst && Equals(value, _previousValue))
            return;
        _previousValue = value;
        if (!_isFirst)
            onChange(value);
        _isFirst = false;
    }
}

/// The same for a map, entry by entry.
internal sealed class KeyValueUpdateChecker(
    Action<Type, Type, IEnumerable<KeyValuePair<object, object?>>> onChange, bool isFirstKnown)
{
    private IKeyValueChanges? _previousChanges;
    private bool _isFirst = isFirstKnown;

    public void CheckUpdate(IKeyValueChanges newValue)
    {
        var list = _isFirst ? [] : newValue.Changes(_previousChanges).ToList();
        _isFirst = false;
        _previousChanges = newValue;
        if (list.Count > 0)
            onChange(newValue.TypeOfKey, newValue.TypeOfValue, list);
    }
}
