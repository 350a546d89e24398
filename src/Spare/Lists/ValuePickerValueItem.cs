namespace Orvo.UI.Visual;

/// <summary>A value of a picker.</summary>
public sealed class ValuePickerValueItem
{
    private bool _enabled = true;

    public Action<ValuePickerValueItem>? OnStateChanged { get; set; }

    public required string Label { get; init; }

    /// <summary>Whether the value is available. Only changes its colour; it can still be selected.</summary>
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
