namespace Orvo.UI.Visual;

/// One of the values that can be picked.
public sealed class ValuePickerValueItem
{
    private bool _enabled = true;

    public Action<ValuePickerValueItem>? OnStateChanged { get; set; }

    public required string Label { get; init; }

    /// Only the colour tells whether a value may be chosen; it becomes the current one all the same.
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value)
                return;
            _enabled = value;
            OnStateChanged?.Invoke(this);
        }
    }
}
