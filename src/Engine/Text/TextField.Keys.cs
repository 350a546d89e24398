namespace Engine;

// Handles keys and typed text.
public sealed partial class TextField
{
    public override void TextTyped(string text)
    {
        if (!IsUsable)
            return;
        _composed = "";
        _editor.Replace(text);
    }

    public override bool KeyPressed(KeyPress key)
    {
        if (!IsUsable)
            return false;
        // The keys belong to the input method while it composes a text.
        if (_composed.Length > 0)
            return true;
        // Control with Alt types other letters on many keyboards.
        if (key is { Control: true, Alt: false } && HandleShortcut(key))
            return true;
        switch (key.Key)
        {
            case Key.Enter:
                // The key isn't consumed, so that a button can also use it.
                Deactivate();
                return false;
            case Key.Escape:
                var isChanged = Text != _textAtFocus;
                Text = _textAtFocus;
                Cancelled.Raise(Text);
                Deactivate();
                // If there is nothing to undo, the key isn't consumed, and goes back.
                return isChanged;
            case Key.Backspace or Key.Delete:
                _editor.Delete(key.Key == Key.Backspace ? -1 : 1, key.Control);
                return true;
            case Key.Left or Key.Right when !key.Alt:
                _editor.Move(key.Key == Key.Left ? -1 : 1, key);
                return true;
            case Key.Home or Key.Up:
                Select(key.Shift ? _editor.Anchor : 0, 0);
                return true;
            case Key.End or Key.Down:
                Select(key.Shift ? _editor.Anchor : Text.Length, Text.Length);
                return true;
            default:
                // Letters and spaces arrive as text. The keys mustn't trigger anything else while the user types.
                return key.Key is (Key.Space or (>= Key.A and <= Key.Z)) && !key.Alt;
        }
    }

    private bool HandleShortcut(KeyPress key)
    {
        switch (key.Key)
        {
            case Key.A:
                SelectAll();
                return true;
            // A hidden password isn't copied.
            case Key.C or Key.X when Content == FieldContent.Password || !_editor.HasSelection:
                return true;
            case Key.C or Key.X:
                Stage.Running.Host.Clipboard = SelectedText;
                if (key.Key == Key.X)
                    _editor.Replace("");
                return true;
            case Key.V:
                _editor.Replace(Stage.Running.Host.Clipboard);
                return true;
            case Key.Z when !key.Shift:
                _editor.Undo();
                return true;
            case Key.Z or Key.Y:
                _editor.Redo();
                return true;
            default:
                return false;
        }
    }
}
