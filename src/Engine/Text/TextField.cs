namespace Engine;

/// <summary>A line of text that the user types.</summary>
public sealed partial class TextField : Control, IPointerClick, IDrag
{
    private string _text = "";
    private string _textAtFocus = "";
    private int _caret;
    private int _anchor;
    private FieldContent _content;

    /// <summary>Shows the text. Its left edge moves when the text is longer than the object that it is on.</summary>
    public required TextLabel Label { get; init; }

    /// <summary>Stands in the place of an empty text.</summary>
    public TextLabel? Placeholder { get; init; }

    public RectNode? CaretRect { get; init; }

    /// <summary>Is stretched behind what is selected.</summary>
    public RectNode? SelectionRect { get; init; }

    public FieldContent Content
    {
        get => _content;
        set
        {
            _content = value;
            Show();
        }
    }

    public int MostCharacters { get; set; } = int.MaxValue;

    /// <summary>Also when code writes another text, but not when it writes the same.</summary>
    public SceneEvent<string> Changed { get; init; } = [];

    /// <summary>The keys go elsewhere now: after Enter, after a press outside, and after
    /// <see cref="Cancelled"/>.</summary>
    public SceneEvent<string> Ended { get; init; } = [];

    /// <summary>Escape was pressed; the text is again what it was when typing began.</summary>
    public SceneEvent<string> Cancelled { get; init; } = [];

    public string Text
    {
        get => _text;
        set
        {
            value = Clean(value ?? "");
            if (value == _text)
                return;
            _text = value;
            // Who begins to type in a text that was put there goes on at its end.
            Select(IsFocused ? _anchor : value.Length, IsFocused ? _caret : value.Length);
            if (ObjectOrNone is not null)
                Changed.Raise(value);
        }
    }

    public int Caret => _caret;

    public string SelectedText => _text[SelectionStart..SelectionEnd];

    private int SelectionStart => Math.Min(_caret, _anchor);

    private int SelectionEnd => Math.Max(_caret, _anchor);

    /// <summary>Takes the keys from now on. The caret stands where it was.</summary>
    public void Activate() => Stage.Running.Keys.Focus(this);

    /// <summary>The caret and what is selected stay for the next time.</summary>
    public void Deactivate()
    {
        if (IsFocused)
            Stage.Running.Keys.Focus(null);
    }

    public void SelectAll() => Select(0, _text.Length);

    /// <summary>The caret stands at the second place.</summary>
    public void Select(int from, int to)
    {
        (_anchor, _caret) = (Math.Clamp(from, 0, _text.Length), Math.Clamp(to, 0, _text.Length));
        Show();
    }

    protected override void FocusedStep(bool focused)
    {
        _composed = "";
        if (focused)
        {
            _textAtFocus = _text;
            Show();
            return;
        }

        Stage.Running.Host.TakeText(null);
        Show();
        Ended.Raise(_text);
    }

    protected internal override void EnableStep()
    {
        base.EnableStep();
        Label.WithTags = false;
        Label.Wrap = false;
        Show();
    }

    private string Clean(string text)
    {
        // A field has one line.
        text = string.Concat(text.Where(c => !char.IsControl(c)));
        if (_content == FieldContent.Integer)
            text = string.Concat(text.Where((c, i) => char.IsAsciiDigit(c) || c == '-' && i == 0));
        return text.Length > MostCharacters ? text[..CharacterSteps.Whole(text, MostCharacters)] : text;
    }
}
