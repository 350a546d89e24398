namespace Engine;

public enum FieldContent
{
    Standard,
    Integer,
    Password,
}

/// A line of text that the user types.
public sealed partial class TextField : Control, IPointerClick, IDragBegin, IDrag
{
    private const char Dot = '•';
    private const float BlinkSeconds = 0.53f;

    private string _text = "";
    private string _before = "";
    private int _caret;
    private int _anchor;
    private double _shownSince;

    /// Shows the text. Its left edge moves when the text is longer than the field.
    public required TextLabel Label { get; init; }

    /// Stands in the place of an empty text.
    public TextLabel? Placeholder { get; init; }

    public RectNode? CaretRect { get; init; }

    /// Is stretched behind what is selected.
    public RectNode? SelectionRect { get; init; }

    public FieldContent Content { get; set; }

    public int MostCharacters { get; set; } = int.MaxValue;

    /// Also when code writes another text, but not when it writes the same.
    public SceneEvent<string> Changed { get; init; } = [];

    /// Enter was pressed, or the field has lost the focus.
    public SceneEvent<string> Ended { get; init; } = [];

    /// Escape was pressed; the text is the one from before.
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
            _caret = Math.Min(_caret, value.Length);
            _anchor = Math.Min(_anchor, value.Length);
            Show();
            Changed.Raise(value);
        }
    }

    public int Caret => _caret;

    public string SelectedText => _text[Math.Min(_caret, _anchor)..Math.Max(_caret, _anchor)];

    /// Takes the keys from now on. The caret stands where it was.
    public void Activate() => Stage.Running.Keys.Focus(this);

    public void Deactivate()
    {
        if (IsFocused)
            Stage.Running.Keys.Focus(null);
    }

    public void SelectAll() => Select(0, _text.Length);

    public void Select(int from, int to)
    {
        (_anchor, _caret) = (Math.Clamp(from, 0, _text.Length), Math.Clamp(to, 0, _text.Length));
        Show();
    }

    public override void PointerDown(PointerEvent pointer)
    {
        base.PointerDown(pointer);
        if (!IsUsable)
            return;
        Activate();
        var at = IndexAt(pointer);
        Select(at, at);
    }

    public void PointerClick(PointerEvent pointer) { }

    public void DragBegin(PointerEvent pointer) { }

    public void Drag(PointerEvent pointer) => Select(_anchor, IndexAt(pointer));

    protected override void FocusedStep(bool focused)
    {
        if (focused)
        {
            _before = _text;
            Stage.Running.Host.TakeText(Rect);
        }
        else
        {
            Stage.Running.Host.TakeText(null);
            Ended.Raise(_text);
        }

        Show();
    }

    protected internal override void EnableStep()
    {
        Label.WithTags = false;
        Label.Wrap = false;
        Show();
    }

    protected internal override void UpdateStep()
    {
        if (!IsFocused || CaretRect is null)
            return;
        var since = Stage.Running.Clock.UnscaledTime - _shownSince;
        CaretRect.Object.Active = _caret == _anchor && (int)(since / BlinkSeconds) % 2 == 0;
    }

    private string Clean(string text)
    {
        // A field has one line.
        text = string.Concat(text.Where(c => !char.IsControl(c)));
        if (Content == FieldContent.Integer)
            text = string.Concat(text.Where((c, i) => char.IsAsciiDigit(c) || c == '-' && i == 0));
        return text.Length > MostCharacters ? text[..MostCharacters] : text;
    }

    private int IndexAt(PointerEvent pointer) =>
        Label.Rect.ToLocal(pointer.Position) is { } local
            ? Label.Layout.IndexAt(new(local.X - Label.Rect.Min.X, Label.Rect.Max.Y - local.Y))
            : 0;

    private void Show()
    {
        if (ObjectOrNone is null)
            return;
        Label.Text = Content == FieldContent.Password ? new string(Dot, _text.Length) : _text;
        if (Placeholder is not null)
            Placeholder.Object.Active = _text.Length == 0;
        _shownSince = Stage.Current?.Clock.UnscaledTime ?? 0;
        KeepCaretInView();
        ShowMarks();
    }

    private void KeepCaretInView()
    {
        var visible = Label.Object.Parent?.Rect.Width ?? Rect.Width;
        var x = Label.Layout.CaretAt(_caret).X + Label.Rect.Position.X;
        var shift = x > visible ? visible - x : x < 0 ? -x : 0;
        if (shift != 0)
            Label.Rect.Position += new Vector2(shift, 0);
        if (Label.Layout.Width <= visible && Label.Rect.Position.X != 0)
            Label.Rect.Position = Label.Rect.Position with { X = 0 };
    }

    private void ShowMarks()
    {
        var left = Label.Layout.CaretAt(Math.Min(_caret, _anchor)).X;
        var right = Label.Layout.CaretAt(Math.Max(_caret, _anchor)).X;
        if (CaretRect is not null)
        {
            CaretRect.Object.Active = IsFocused && _caret == _anchor;
            CaretRect.Position = CaretRect.Position with { X = Label.Layout.CaretAt(_caret).X + Label.Rect.Position.X };
        }

        if (SelectionRect is not null)
        {
            SelectionRect.Object.Active = IsFocused && _caret != _anchor;
            SelectionRect.Position = SelectionRect.Position with { X = left + Label.Rect.Position.X };
            SelectionRect.Width = right - left;
        }
    }
}
