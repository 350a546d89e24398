namespace Engine;

/// <summary>Typing, moving the caret, selecting, and the clipboard.</summary>
public sealed partial class TextField
{
    public override void TextTyped(string text)
    {
        if (!IsUsable)
            return;
        _composed = "";
        _line.Replace(text);
    }

    public override bool KeyPressed(KeyPress key)
    {
        if (!IsUsable)
            return false;
        // Meanwhile the keys belong to the input method.
        if (_composed.Length > 0)
            return true;
        // With Alt it is another letter on many keyboards.
        if (key is { Control: true, Alt: false } && Command(key))
            return true;
        switch (key.Key)
        {
            case Key.Enter:
                // Whoever waits for the text may take the key as well.
                Deactivate();
                return false;
            case Key.Escape:
                var isChanged = Text != _textAtFocus;
                Text = _textAtFocus;
                Cancelled.Raise(Text);
                Deactivate();
                // Where there is nothing to take back, it goes back.
                return isChanged;
            case Key.Backspace or Key.Delete:
                _line.Delete(key.Key == Key.Backspace ? -1 : 1, key.Control);
                return true;
            case Key.Left or Key.Right when !key.Alt:
                _line.Move(key.Key == Key.Left ? -1 : 1, key);
                return true;
            case Key.Home or Key.Up:
                Select(key.Shift ? _line.Anchor : 0, 0);
                return true;
            case Key.End or Key.Down:
                Select(key.Shift ? _line.Anchor : Text.Length, Text.Length);
                return true;
            default:
                // Letters and the blank arrive as text, and mean nothing else as long as somebody types.
                return key.Key is Key.Space or >= Key.A and <= Key.Z && !key.Alt;
        }
    }

    private bool Command(KeyPress key)
    {
        switch (key.Key)
        {
            case Key.A:
                SelectAll();
                return true;
            // What is hidden on the screen stays hidden.
            case Key.C or Key.X when Content == FieldContent.Password || !_line.HasSelection:
                return true;
            case Key.C or Key.X:
                Stage.Running.Host.Clipboard = SelectedText;
                if (key.Key == Key.X)
                    _line.Replace("");
                return true;
            case Key.V:
                _line.Replace(Stage.Running.Host.Clipboard);
                return true;
            case Key.Z when !key.Shift:
                _line.Undo();
                return true;
            case Key.Z or Key.Y:
                _line.Redo();
                return true;
            default:
                return false;
        }
    }
}
