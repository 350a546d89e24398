namespace Tirro.UI;

/// <summary>Focuses the first empty field when a form opens.</summary>
internal sealed class FocusFirstEmptyField : Behaviour
{
    private bool _wasJustEnabled;

    protected override void EnableStep() => _wasJustEnabled = true;

    /// <summary>Focuses the field one frame after the form has opened, since the form may be filled with known values
    /// until then.</summary>
    protected override void UpdateStep()
    {
        if (!_wasJustEnabled)
            return;
        _wasJustEnabled = false;
        if (Stage.Running.Keys.Focused is not TextField && Object.Get<TextField>() is { Text: "" } field)
            field.Activate();
    }
}
