namespace Engine;

/// Typing, moving the caret, selecting, and the clipboard.
public sealed partial class TextField
{
    public override void TextTyped(string text)
    {
        if (IsUsable)
            Replace(text);
    }

    public override bool KeyPressed(KeyPress key)
    {
        if (!IsUsable)
            return false;
        switch (key.Key)
        {
            case Key.Enter:
                Deactivate();
                return true;
            case Key.Escape:
                Text = _before;
                Cancelled.Raise(_text);
                Deactivate();
                return true;
            case Key.Backspace or Key.Delete:
                Erase(key.Key == Key.Backspace ? -1 : 1, key.Control);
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
            case Key.Space:
                // The blank itself arrives as text.
                return true;
            case Key.A when key.Control:
                SelectAll();
                return true;
            case Key.C or Key.X when key.Control:
                // What is hidden on the screen stays hidden.
                if (Content != FieldContent.Password && _caret != _anchor)
                    Stage.Running.Host.Clipboard = SelectedText;
                if (key.Key == Key.X)
                    Replace("");
                return true;
            case Key.V when key.Control:
                Replace(Stage.Running.Host.Clipboard);
                return true;
            default:
                return false;
        }
    }

    private void Replace(string text)
    {
        var (from, to) = (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));
        text = Clean(text);
        var room = MostCharacters - (_text.Length - (to - from));
        if (text.Length > room)
            text = text[..Math.Max(0, room)];
        var after = from + text.Length;
        Text = _text[..from] + text + _text[to..];
        after = Math.Min(after, _text.Length);
        Select(after, after);
    }

    private void Erase(int way, bool word)
    {
        if (_caret == _anchor)
            _anchor = Step(way, word);
        Replace("");
    }

    private void Move(int way, KeyPress key)
    {
        if (!key.Shift && _caret != _anchor && !key.Control)
        {
            var edge = way < 0 ? Math.Min(_caret, _anchor) : Math.Max(_caret, _anchor);
            Select(edge, edge);
            return;
        }

        var to = Step(way, key.Control);
        Select(key.Shift ? _anchor : to, to);
    }

    /// The next place for the caret, without tearing a character that takes two code units.
    private int Step(int way, bool word)
    {
        var at = _caret;
        do
            at += way;
        while (at > 0 && at < _text.Length &&
            (char.IsLowSurrogate(_text[at]) || word && !(char.IsWhiteSpace(_text[at - 1]) && !char.IsWhiteSpace(_text[at]))));
        return Math.Clamp(at, 0, _text.Length);
    }
}
