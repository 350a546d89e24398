namespace Tirro.UI;

/// <summary>Focuses the first empty field when a form opens.</summary>
internal sealed class FocusFirstEmptyField : Behaviour
{
    private bool _isNew;

    protected override void EnableStep() => _isNew = true;

    /// <summary>Waits a frame, since the form may still be filled with known values.</summary>
    protected override void UpdateStep()
    {
        if (!_isNew)
            return;
        _isNew = false;
        if (Stage.Running.Keys.Focused is not TextField && Object.Get<TextField>() is { Text: "" } field)
            field.Activate();
    }
}
