namespace Tirro.Accounts;

/// <summary>Whoever leaves a field with Escape finds there what they have typed, not what stood there before.</summary>
public sealed class KeepTextWhenKeyboardCloses : Behaviour
{
    private bool _keepOldTextInField;
    private string _oldEditText = "";
    private string _editText = "";

    /// <summary>Without one, the field on the same object.</summary>
    public TextField? InputField { get; init; }

    protected override void WakeStep()
    {
        if ((InputField ?? Object.Get<TextField>()) is not { } field)
            return;
        field.Changed.AddListener(Editing);
        field.Cancelled.AddListener(_ => _keepOldTextInField = true);
        field.Ended.AddListener(_ => EndEdit(field));
    }

    private void Editing(string text)
    {
        _oldEditText = _editText;
        _editText = text;
    }

    private void EndEdit(TextField field)
    {
        if (_keepOldTextInField && _oldEditText.Length > 0)
            field.Text = _oldEditText;
        _keepOldTextInField = false;
        // The next cancelling may change nothing, and then there is nothing to bring back.
        _oldEditText = "";
    }
}
