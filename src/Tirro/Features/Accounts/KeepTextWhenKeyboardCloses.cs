namespace Tirro.Accounts;

/// <summary>Keeps what the learner has typed when they leave a field with Escape. Without this, the field would restore
/// its earlier text.</summary>
public sealed class KeepTextWhenKeyboardCloses : Behaviour
{
    private bool _wasCancelled;
    private string _oldEditText = "";
    private string _editText = "";

    /// <summary>The text field; if null, the one on the same object.</summary>
    public TextField? InputField { get; init; }

    protected override void WakeStep()
    {
        if ((InputField ?? Object.Get<TextField>()) is not { } field)
            return;
        field.Changed.AddListener(text => Editing(text, field.IsFocused));
        field.Cancelled.AddListener(_ => _wasCancelled = true);
        field.Ended.AddListener(_ => EndEdit(field));
    }

    private void Editing(string text, bool isTyped)
    {
        // A text that the page has cleared mustn't come back.
        _oldEditText = isTyped ? _editText : "";
        _editText = text;
    }

    private void EndEdit(TextField field)
    {
        // Escape has restored the earlier text, which also counts as a change. The text before that is the typed one.
        if (_wasCancelled && _oldEditText.Length > 0)
            field.Text = _oldEditText;
        _wasCancelled = false;
        // The next Escape may come without a change, and must not restore this text.
        _oldEditText = "";
    }
}
