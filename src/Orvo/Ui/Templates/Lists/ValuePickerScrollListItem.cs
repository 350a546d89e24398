namespace Orvo.UI.Visual;

/// A row of a picker.
public sealed class ValuePickerScrollListItem : UniformScrollListItem
{
    private bool _isEnabled = true;

    public required TextLabel LabelText { get; init; }

    public Colour NormalColor { get; init; }

    /// For the row that is picked.
    public Colour SelectedColor { get; init; }

    /// For the row that is picked although its value is disabled.
    public Colour DisabledColor { get; init; }

    public void RenderItem(ValuePickerValueItem value)
    {
        LabelText.Text = value.Label;
        _isEnabled = value.Enabled;
        UpdateAppearance();
    }

    public void OnClick() => OnUniformScrollListItemSelected?.Invoke(this);

    protected override void OnSelectionStateChanged(bool selected) => UpdateAppearance();

    private void UpdateAppearance() =>
        LabelText.Colour = !Selected ? NormalColor : _isEnabled ? SelectedColor : DisabledColor;
}
