namespace Orvo.UI.Visual;

/// <summary>A row of a picker.</summary>
public sealed class ValuePickerScrollListItem : UniformScrollListItem
{
    private bool _isEnabled = true;

    public required TextLabel LabelText { get; init; }

    public Colour NormalColor { get; init; }

    /// <summary>The colour of the selected row.</summary>
    public Colour SelectedColor { get; init; }

    /// <summary>The colour of the selected row if its value is disabled.</summary>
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
