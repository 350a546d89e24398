namespace Engine;

/// <summary>A line of text that the user types.</summary>
public sealed partial class TextField : Control, ISizeChanged, IPointerClick, IDrag
{
    private readonly EditableText _line;
    private string _textAtFocus = "";

    public TextField() => _line = new(Show, NotifyChanged);

    /// <summary>Shows the text. Its left edge moves when the text is longer than the object that it is on.</summary>
    public required TextLabel Label { get; init; }

    /// <summary>Stands in the place of an empty text.</summary>
    public TextLabel? Placeholder { get; init; }

    public RectNode? CaretRect { get; init; }

    /// <summary>Is stretched behind what is selected.</summary>
    public RectNode? SelectionRect { get; init; }

    public FieldContent Content
    {
        get => _line.Content;
        set
        {
            _line.Content = value;
            Show();
        }
    }

    public int MaxCharacters { get => _line.MaxCharacters; set => _line.MaxCharacters = value; }

    /// <summary>Also when code writes another text, but not when it writes the same.</summary>
    public SceneEvent<string> Changed { get; init; } = [];

    /// <summary>The keys go elsewhere now: after Enter, after a press outside, and after
    /// <see cref="Cancelled"/>.</summary>
    public SceneEvent<string> Ended { get; init; } = [];

    /// <summary>Escape was pressed; the text is again what it was when typing began.</summary>
    public SceneEvent<string> Cancelled { get; init; } = [];

    public string Text
    {
        get => _line.Text;
        set
        {
            // A secret that is taken away is gone for good.
            if (string.IsNullOrEmpty(value) && Content == FieldContent.Password)
                _line.ClearHistory();
            _line.Write(value ?? "", IsFocused);
        }
    }

    public int Caret => _line.Caret;

    public string SelectedText => _line.Selected;

    /// <summary>Takes the keys from now on. The caret stands where it was.</summary>
    public void Activate() => Stage.Running.Keys.Focus(this);

    /// <summary>The caret and what is selected stay for the next time.</summary>
    public void Deactivate()
    {
        if (IsFocused)
            Stage.Running.Keys.Focus(null);
    }

    public void SelectAll() => Select(0, Text.Length);

    /// <summary>The caret stands at the second place.</summary>
    public void Select(int from, int to) => _line.Select(from, to);

    protected override void FocusedStep(bool focused)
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
