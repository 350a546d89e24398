namespace Engine;

/// <summary>A line of text that the user can edit.</summary>
public sealed partial class TextField : Control, ISizeListener, IPointerClick, IDrag
{
    private readonly EditableText _editor;
    private string _textAtFocus = "";

    public TextField() => _editor = new(Show, NotifyChanged);

    /// <summary>The label that shows the text. It is scrolled inside its parent if the text is longer.</summary>
    public required TextLabel Label { get; init; }

    /// <summary>Shown while the text is empty.</summary>
    public TextLabel? Placeholder { get; init; }

    public RectNode? CaretRect { get; init; }

    /// <summary>The rectangle behind the selected text.</summary>
    public RectNode? SelectionRect { get; init; }

    public FieldContent Content
    {
        get => _editor.Content;
        set
        {
            _editor.Content = value;
            Show();
        }
    }

    public int MaxCharacters { get => _editor.MaxCharacters; set => _editor.MaxCharacters = value; }

    /// <summary>Raised when the text changes, also by code.</summary>
    public SceneEvent<string> Changed { get; init; } = [];

    /// <summary>Raised when the field loses the focus: after Enter, after a press outside, and after
    /// <see cref="Cancelled"/>.</summary>
    public SceneEvent<string> Ended { get; init; } = [];

    /// <summary>Raised when Escape was pressed, which restores the text from before the edit.</summary>
    public SceneEvent<string> Cancelled { get; init; } = [];

    public string Text
    {
        get => _editor.Text;
        set
        {
            // Undo mustn't bring back a password that was cleared, even if it was visible.
            if (string.IsNullOrEmpty(value))
                _editor.ClearHistory();
            _editor.SetText(value ?? "", IsFocused);
        }
    }

    public int Caret => _editor.Caret;

    public string SelectedText => _editor.SelectedText;

    /// <summary>Gives the field the keyboard focus. The caret stays where it was.</summary>
    public void Activate() => Stage.Running.Keys.Focus(this);

    /// <summary>Removes the focus. Caret and selection stay for the next time.</summary>
    public void Deactivate()
    {
        if (IsFocused)
            Stage.Running.Keys.Focus(null);
    }

    public void SelectAll() => Select(0, Text.Length);

    /// <summary>Selects the characters between two indices. The caret goes to the second one.</summary>
    public void Select(int from, int to) => _editor.Select(from, to);

    protected override void FocusChangedStep(bool focused)
    {
        _composed = "";
        if (focused)
        {
            _textAtFocus = Text;
            Show();
            return;
        }

        Stage.Running.Host.SetTextInputArea(null);
        Show();
        Ended.Raise(Text);
    }

    protected internal override void EnableStep()
    {
        base.EnableStep();
        Label.WithTags = false;
        Label.Wrap = false;
        Show();
    }

    private void NotifyChanged()
    {
        if (ObjectOrNull is not null)
            Changed.Raise(Text);
    }
}
