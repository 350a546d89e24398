namespace Engine;

/// <summary>Keys and typed text, first for the control in focus.</summary>
public sealed class KeyInput
{
    /// <summary>Seconds in which two presses of a key belong together.</summary>
    private const double DoublePress = 0.4;

    private readonly Queue<Change> _changes = new();
    private readonly List<KeyPress> _pressed = [];
    private (Key Key, double Time) _latest;
    private Button? _meant;
    private IFocusable? _left;

    /// <summary>A key, or a text that was typed or is being composed.</summary>
    private readonly record struct Change(KeyPress Key, string? Typed = null, string? Composed = null);

    /// <summary>Escape or Alt+Left: closes what is on top, or goes back.</summary>
    public SceneEvent BackPressed { get; } = [];

    /// <summary>The control that hears the keys.</summary>
    public IFocusable? Focused { get; private set; }

    /// <summary>Where the keys are. Whoever has left a control with a key goes on from there.</summary>
    internal IFocusable? Place => Focused ?? _left;

    /// <summary>Whether the back key went down in this frame.</summary>
    public bool IsBackPressed => _pressed.Exists(static p => p.IsBack);

    /// <summary>The host hands in the keys since the last frame.</summary>
    public void Post(KeyPress key) => _changes.Enqueue(new(key));

    public void PostText(string text) => _changes.Enqueue(new(default, Typed: text));

    public void PostComposition(string text) => _changes.Enqueue(new(default, Composed: text));

    /// <summary>Whether the key went down in this frame, and nobody had a use for it so far.</summary>
    public bool IsPressed(Key key)
    {
        foreach (var pressed in _pressed)
            if (pressed.Key == key)
                return true;
        return false;
    }

    /// <summary>What the key leads to may listen to the same key: it waits for the next press.</summary>
    internal void Consume(Key key) => _pressed.RemoveAll(pressed => pressed.Key == key);

    /// <summary>What the first half of a double press has brought up gets nothing of the second half, as with a double
    /// click.</summary>
    internal bool IsMeant(Button button) => (_meant ??= button) == button;

    public void Focus(IFocusable? control)
    {
        if (ReferenceEquals(Focused, control))
            return;
        var before = Focused;
        (Focused, _left) = (control, before);
        before?.FocusChanged(false);
        // The one before may have chosen another while it left.
        if (ReferenceEquals(Focused, control))
            control?.FocusChanged(true);
    }

    /// <summary>Whoever has the keys loses them to a press elsewhere.</summary>
    internal void PressedOn(SceneObject? hit)
    {
        if (Focused is Component { Object: var own } && hit != own && hit?.IsBelow(own) != true)
            Focus(null);
        _left = null;
    }

    internal void Dispatch(Stage stage)
    {
        _pressed.Clear();
        if (Focused is Component { ActiveAndEnabled: false })
            Focus(null);
        if (_left is Component { ActiveAndEnabled: false })
            _left = null;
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

    /// <summary>What a popup has covered keeps the focus until the popup is gone, but meanwhile the keys are the
    /// popup's. Whoever types goes on typing.</summary>
    private static bool Hears(Stage stage, IFocusable control) =>
        control is TextField || control is Component seen && FocusOrder.IsReachable(stage, seen);

    private void Press(Stage stage, KeyPress key)
    {
        var now = stage.Clock.UnscaledTime;
        if (!key.IsRepeat && (key.Key != _latest.Key || now - _latest.Time >= DoublePress))
            _meant = null;
        _latest = (key.Key, now);
        if (Focused is { } control && Hears(stage, control) && control.KeyPressed(key))
            return;
        if (!key.IsRepeat)
            _pressed.Add(key);
        if (key.Key == Key.Tab)
            FocusOrder.Move(stage, key.Shift ? -1 : 1);
        else if (key is { IsBack: true, IsRepeat: false })
            BackPressed.Raise();
        else
            FocusOrder.Scroll(stage, key);
    }
}
