namespace Engine;

/// <summary>The state of a line of text that is being edited: its content, the caret and the selection.</summary>
/// <param name="selectionChanged">Called when the caret or the selection has moved.</param>
internal sealed class EditableText(Action selectionChanged, Action textChanged)
{
    private UndoHistory _history = new();

    public FieldContent Content { get; set; }

    public int MaxCharacters { get; set; } = int.MaxValue;

    public string Text { get; private set; } = "";

    public int Caret { get; private set; }

    /// <summary>The end of the selection that isn't the caret.</summary>
    public int Anchor { get; private set; }

    public bool HasSelection => Caret != Anchor;

    public int SelectionStart => Math.Min(Caret, Anchor);

    public int SelectionEnd => Math.Max(Caret, Anchor);

    public string SelectedText => Text[SelectionStart..SelectionEnd];

    /// <summary>Replaces the whole text. Unless the user is typing, the caret goes to its end.</summary>
    public void SetText(string text, bool isTyping = true)
    {
        text = Clean(text);
        if (text == Text)
            return;
        Text = text;
        Select(isTyping ? Anchor : text.Length, isTyping ? Caret : text.Length);
        textChanged();
    }

    /// <summary>Makes earlier changes impossible to undo.</summary>
    public void ClearHistory() => _history = new();

    public void Select(int from, int to)
    {
        Anchor = Math.Clamp(from, 0, Text.Length);
        Caret = Math.Clamp(to, 0, Text.Length);
        selectionChanged();
    }

    /// <summary>Replaces the selection.</summary>
    public void Replace(string text)
    {
        var before = Text[..SelectionStart];
        var after = Text[SelectionEnd..];
        text = Clean(text);
        var capacity = MaxCharacters - before.Length - after.Length;
        if (text.Length > capacity)
            text = text[..TextBoundaries.SnapToCharacter(text, capacity)];
        if (text.Length == 0 && !HasSelection)
            return;
        _history.RecordChange(Text, Caret, text);
        SetText(before + text + after);
        // Counted from the end, since a listener may have shortened the text.
        var caret = Math.Max(0, Text.Length - after.Length);
        Select(caret, caret);
    }

    /// <summary>Deletes the selection or, without one, the character or word beside the caret: before it if the
    /// direction is negative.</summary>
    public void Delete(int direction, bool isWordwise)
    {
        if (!HasSelection)
            Anchor = FindTargetIndex(direction, isWordwise);
        Replace("");
    }

    /// <summary>Moves the caret by a character, or by a word with the Control key. With the Shift key, the selection
    /// follows.</summary>
    public void Move(int direction, KeyPress key)
    {
        if (!key.Shift && HasSelection && !key.Control)
        {
            var edge = direction < 0 ? SelectionStart : SelectionEnd;
            Select(edge, edge);
            return;
        }

        var to = FindTargetIndex(direction, key.Control);
        Select(key.Shift ? Anchor : to, to);
    }

    public void Undo()
    {
        if (_history.TryUndo(Text, Caret, out var before))
            Restore(before);
    }

    public void Redo()
    {
        if (_history.TryRedo(Text, Caret, out var after))
            Restore(after);
    }

    private void Restore((string Text, int Caret) state)
    {
        SetText(state.Text);
        Select(state.Caret, state.Caret);
    }

    private int FindTargetIndex(int direction, bool isWordwise) => (direction < 0, isWordwise) switch
    {
        // In a password, word boundaries are secret, too.
        (true, true) => Content == FieldContent.Password ? 0 : TextBoundaries.PreviousWord(Text, Caret),
        (false, true) => Content == FieldContent.Password ? Text.Length : TextBoundaries.NextWord(Text, Caret),
        (true, false) => TextBoundaries.Previous(Text, Caret),
        (false, false) => TextBoundaries.Next(Text, Caret),
    };

    private string Clean(string text)
    {
        // A field has one line.
        text = string.Concat(text.Where(static c => !char.IsControl(c)));
        if (Content == FieldContent.Integer)
            text = string.Concat(text.Where(static (c, i) => char.IsAsciiDigit(c) || (c == '-' && i == 0)));
        return text.Length > MaxCharacters ? text[..TextBoundaries.SnapToCharacter(text, MaxCharacters)] : text;
    }
}
