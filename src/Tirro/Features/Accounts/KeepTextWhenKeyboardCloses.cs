namespace Tirro.Accounts;

/// <summary>Keeps the typed text when a field is left with Escape, which would otherwise restore the earlier
/// one.</summary>
public sealed class KeepTextWhenKeyboardCloses : Behaviour
{
    private bool _keepOldTextInField;
    private string _oldEditText = "";
    private string _editText = "";

    /// <summary>The field, or null for the one on the same object.</summary>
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
        // Otherwise the next Escape would bring it back.
        _oldEditText = "";
    }
}
