namespace Tirro.UI;

/// <summary>Whoever opens a form can type at once: the first field with nothing in it gets the cursor.</summary>
internal sealed class FocusFirstEmptyField : Behaviour
{
    private bool _isNew;

    protected override void EnableStep() => _isNew = true;

    /// <summary>Not before whoever shows the form has filled in what is known.</summary>
    protected override void UpdateStep()
    {
        if (!_isNew)
            return;
        _isNew = false;
        if (Stage.Running.Keys.Focused is not TextField && Object.Get<TextField>() is { Text: "" } field)
            field.Activate();
    }
}
