namespace Engine;

// Shows the text, the caret and the selection.
public sealed partial class TextField
{
    private const char Dot = '•';
    private const double BlinkSeconds = 0.53;

    /// <summary>The text that an input method is composing at the caret.</summary>
    private string _composed = "";
    private double _caretShownSince;

    public override void TextComposed(string text)
    {
        if (!IsUsable)
            return;
        // The composed text replaces the selection.
        if (text.Length > 0 && _editor.HasSelection)
            _editor.Replace("");
        _composed = text;
        Show();
    }

    /// <summary>Scrolls to the caret, which the new size may have hidden.</summary>
    void ISizeListener.SizeChanged()
    {
        if (IsFocused)
            Show();
    }

    protected internal override void UpdateStep()
    {
        if (!IsFocused || CaretRect is null)
            return;
        var since = Stage.Running.Clock.UnscaledTime - _caretShownSince;
        CaretRect.Object.Active = !_editor.HasSelection && (int)(since / BlinkSeconds) % 2 == 0;
    }

    private void Show()
    {
        if (ObjectOrNull is null)
            return;
        var shown = _composed.Length == 0 ? Text : Text.Insert(Caret, _composed);
        Label.Text = Content == FieldContent.Password ? new string(Dot, shown.Length) : shown;
        if (Placeholder is not null)
            Placeholder.Object.Active = shown.Length == 0;
        _caretShownSince = Stage.Current?.Clock.UnscaledTime ?? 0;
        var caret = Label.Layout.CaretAt(Caret + _composed.Length).X;
        Scroll(caret);
        if (CaretRect is not null)
        {
            CaretRect.Object.Active = IsFocused && !_editor.HasSelection;
            CaretRect.Position = CaretRect.Position with { X = caret + Label.Rect.Position.X };
        }

        // Input methods show their suggestions beside the caret.
        if (IsFocused)
            Stage.Running.Host.SetTextInputArea(CaretRect ?? Rect);
        if (SelectionRect is not null)
        {
            var from = Label.Layout.CaretAt(_editor.SelectionStart).X;
            var to = Label.Layout.CaretAt(_editor.SelectionEnd + _composed.Length).X;
            SelectionRect.Object.Active = IsFocused && (_editor.HasSelection || _composed.Length > 0);
            SelectionRect.Position = SelectionRect.Position with { X = Math.Min(from, to) + Label.Rect.Position.X };
            SelectionRect.Width = Math.Abs(to - from);
        }
    }

    /// <summary>Scrolls a text that is longer than the field just far enough to show the caret, and back to its start
    /// when the field loses the focus.</summary>
    private void Scroll(float caret)
    {
        // A field that hasn't been laid out yet may be narrower than the caret.
        var visibleWidth = Math.Max(0, (Label.Object.Parent?.Rect.Width ?? Rect.Width) - (CaretRect?.Width ?? 0));
        var left = Label.Layout.Left;
        var width = Label.Layout.Width;
        var shift = 0f;
        if (IsFocused && width > visibleWidth)
        {
            shift = Math.Clamp(
                Math.Clamp(Label.Rect.Position.X, -caret, visibleWidth - caret), visibleWidth - left - width, -left);
        }

        Label.Rect.Position = Label.Rect.Position with { X = shift };
    }
}
