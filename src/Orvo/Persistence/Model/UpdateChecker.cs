namespace Orvo.Persistence;

/// <summary>Compares each value of a member with the previous one, and calls back with both if they differ.</summary>
/// <param name="onChange">Gets the previous and the new value.</param>
/// <param name="getLoadedValue">Returns the value before the first one. Called only then, since the model may not be
/// loaded yet when this is created.</param>
internal sealed class UpdateChecker(Action<object?, object?> onChange, Func<object?> getLoadedValue)
{
    private object? _previousValue;
    private bool _hasPrevious;

    public void CheckUpdate(object? value)
    {
        var previous = _hasPrevious ? _previousValue : getLoadedValue();
        _previousValue = value;
        _hasPrevious = true;
        if (!Equals(value, previous))
            onChange(previous, value);
    }
}

/// <summary>Compares each value of a dictionary with the previous one, and calls back with the types of its keys and
/// values, and the changed entries.</summary>
internal sealed class KeyValueUpdateChecker(
    Action<Type, Type, IEnumerable<KeyValuePair<object, object?>>> onChange, Func<object?> getLoadedValue)
{
    private IKeyValueChanges? _previousValue;

    public void CheckUpdate(IKeyValueChanges newValue)
    {
        var changes = newValue.Changes(_previousValue ?? (IKeyValueChanges?)getLoadedValue()).ToList();
        _previousValue = newValue;
        if (changes.Count > 0)
            onChange(newValue.TypeOfKey, newValue.TypeOfValue, changes);
    }
}
