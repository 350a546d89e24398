namespace Orvo.UI.Visual;

/// <summary>One of the values that can be picked.</summary>
public sealed class ValuePickerValueItem
{
    private bool _enabled = true;

    public Action<ValuePickerValueItem>? OnStateChanged { get; set; }

    public required string Label { get; init; }

    /// <summary>Only the colour tells whether a value may be chosen; it becomes the current one all the same.</summary>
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
