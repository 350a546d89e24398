namespace Orvo.Persistence;

/// <summary>Compares each value of a member with the previous one, and calls back with both if they differ. The first
/// previous value is read as late as possible, because the loaded values may not be in the model yet when this is
/// created.</summary>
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

/// <summary>Compares each value of a map with the previous one, and calls back with the changed entries.</summary>
internal sealed class KeyValueUpdateChecker(
    Action<Type, Type, IEnumerable<KeyValuePair<object, object?>>> onChange, Func<object?> beforeFirst)
{
    private IKeyValueChanges? _previousChanges;

    public void CheckUpdate(IKeyValueChanges newValue)
    {
        var changes = newValue.Changes(_previousChanges ?? (IKeyValueChanges?)beforeFirst()).ToList();
        _previousChanges = newValue;
        if (changes.Count > 0)
            onChange(newValue.TypeOfKey, newValue.TypeOfValue, changes);
    }
}
