namespace Orvo.Persistence;

/// <summary>Passes on a value that differs from the one before, after that one. What came before the first one is asked
/// for as late as possible: a saver may be made before the loaded values are in the model.</summary>
internal sealed class UpdateChecker(Action<object?, object?> onChange, Func<object?> beforeFirst)
{
    private object? _previousValue;
    private bool _hasPrevious;

    public void CheckUpdate(object? value)
    {
        var previous = _hasPrevious ? _previousValue : beforeFirst();
        _previousValue = value;
        _hasPrevious = true;
        if (!Equals(value, previous))
            onChange(previous, value);
    }
}

/// <summary>The same for a map, entry by entry.</summary>
internal sealed class KeyValueUpdateChecker(
    Action<Type, Type, IEnumerable<KeyValuePair<object, object?>>> onChange, Func<object?> beforeFirst)
{
    private IKeyValueChanges? _previousChanges;

    public void CheckUpdate(IKeyValueChanges newValue)
    {
        var list = newValue.Changes(_previousChanges ?? (IKeyValueChanges?)beforeFirst()).ToList();
        _previousChanges = newValue;
        if (list.Count > 0)
            onChange(newValue.TypeOfKey, newValue.TypeOfValue, list);
    }
}
