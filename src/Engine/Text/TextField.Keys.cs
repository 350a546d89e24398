namespace Engine;

/// <summary>Typing, moving the caret, selecting, and the clipboard.</summary>
public sealed partial class TextField
{
    private readonly EditHistory _history = new();

    public override void TextTyped(string text)
    {
        if (!IsUsable)
            return;
        _composed = "";
        Replace(text);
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
                var isChanged = _text != _textAtFocus;
                Text = _textAtFocus;
                Cancelled.Raise(_text);
                Deactivate();
                // Where there is nothing to take back, it goes back.
                return isChanged;
            case Key.Backspace or Key.Delete:
                if (_caret == _anchor)
                    _anchor = Step(key.Key == Key.Backspace ? -1 : 1, key.Control);
                Replace("");
                return true;
            case Key.Left or Key.Right when !key.Alt:
                Move(key.Key == Key.Left ? -1 : 1, key);
                return true;
            case Key.Home or Key.Up:
                Select(key.Shift ? _anchor : 0, 0);
                return true;
            case Key.End or Key.Down:
                Select(key.Shift ? _anchor : _text.Length, _text.Length);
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
            case Key.C or Key.X when _content == FieldContent.Password || _caret == _anchor:
                return true;
            case Key.C or Key.X:
                Stage.Running.Host.Clipboard = SelectedText;
                if (key.Key == Key.X)
                    Replace("");
                return true;
            case Key.V:
                Replace(Stage.Running.Host.Clipboard);
                return true;
            case Key.Z when !key.Shift:
                if (_history.TryUndo(_text, _caret, out var before))
                    Restore(before);
                return true;
            case Key.Z or Key.Y:
                if (_history.TryRedo(_text, _caret, out var after))
                    Restore(after);
                return true;
            default:
                return false;
        }
    }

    private void Restore((string Text, int Caret) state)
    {
        Text = state.Text;
        Select(state.Caret, state.Caret);
    }

    /// <summary>Puts a text in the place of what is selected.</summary>
    private void Replace(string text)
    {
        var (before, after) = (_text[..SelectionStart], _text[SelectionEnd..]);
        text = Clean(text);
        var room = MostCharacters - before.Length - after.Length;
        if (text.Length > room)
            text = text[..CharacterSteps.Whole(text, room)];
        if (text.Length == 0 && _caret == _anchor)
            return;
        _history.Changing(_text, _caret, text);
        Text = before + text + after;
        // Counted from the end, for who hears of the change may have taken out some of it.
        var caret = Math.Max(0, _text.Length - after.Length);
        Select(caret, caret);
    }

    private void Move(int way, KeyPress key)
    {
        if (!key.Shift && _caret != _anchor && !key.Control)
        {
            var edge = way < 0 ? SelectionStart : SelectionEnd;
            Select(edge, edge);
            return;
        }

        var to = Step(way, key.Control);
        Select(key.Shift ? _anchor : to, to);
    }

    private int Step(int way, bool word) => (way < 0, word) switch
    {
        // Where words begin and end is part of a secret too.
        (true, true) => _content == FieldContent.Password ? 0 : CharacterSteps.PreviousWord(_text, _caret),
        (false, true) => _content == FieldContent.Password ? _text.Length : CharacterSteps.NextWord(_text, _caret),
        (true, false) => CharacterSteps.Previous(_text, _caret),
        (false, false) => CharacterSteps.Next(_text, _caret),
    };
}
