namespace Engine;

/// Keys and typed text, first for the control in focus.
public sealed class KeyInput
{
    private readonly Queue<Change> _changes = new();
    private readonly List<KeyPress> _pressed = [];

    /// A key, or a text that was typed or is being composed.
    private readonly record struct Change(KeyPress Key, string? Typed = null, string? Composed = null);

    /// Escape or Alt+Left: closes what is on top, or goes back.
    public event Action? BackPressed;

    /// The control that hears the keys.
    public IFocusable? Focused { get; private set; }

    /// The host hands in the keys since the last frame.
    public void Post(KeyPress key) => _changes.Enqueue(new(key));

    public void PostText(string text) => _changes.Enqueue(new(default, Typed: text));

    public void PostComposition(string text) => _changes.Enqueue(new(default, Composed: text));

    /// Whether the key went down in this frame.
    public bool IsPressed(Key key) => _pressed.Exists(p => p.Key == key && !p.IsRepeat);

    public void Focus(IFocusable? control)
    {
        if (ReferenceEquals(Focused, control))
            return;
        var before = Focused;
        Focused = control;
        before?.FocusChanged(false);
        control?.FocusChanged(true);
    }

    internal void Dispatch(Stage stage)
    {
        _pressed.Clear();
        if (Focused is Component { ActiveAndEnabled: false })
            Focus(null);
        for (var count = _changes.Count; count > 0; count--)
        {
            var (key, typed, composed) = _changes.Dequeue();
            try
            {
                if (typed is not null)
                    Focused?.TextTyped(typed);
                else if (composed is not null)
                    Focused?.TextComposed(composed);
                else
                    Press(stage, key);
            }
            catch (Exception error)
            {
                LogOutput.WriteException(error, Focused?.ToString() ?? "Key");
            }
        }
    }

    private void Press(Stage stage, KeyPress key)
    {
        _pressed.Add(key);
        if (Focused?.KeyPressed(key) == true)
            return;
        if (key.Key == Key.Tab)
            MoveFocus(stage, key.Shift ? -1 : 1);
        else if (key.Key == Key.Escape || key is { Key: Key.Left, Alt: true })
            BackPressed?.Invoke();
    }

    private void MoveFocus(Stage stage, int step)
    {
        List<IFocusable> controls = [.. stage.Painter.Shown<IFocusable>().Where(c => c.CanFocus)];
        if (controls.Count == 0)
            return;
        var at = Focused is null ? -1 : controls.IndexOf(Focused);
        at = at < 0 ? (step > 0 ? 0 : controls.Count - 1) : (at + step + controls.Count) % controls.Count;
        Focus(controls[at]);
    }
}
