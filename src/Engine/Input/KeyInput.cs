namespace Engine;

/// <summary>Keys and typed text, first for the control in focus.</summary>
public sealed class KeyInput
{
    /// <summary>Seconds in which two presses of a key belong together.</summary>
    private const double DoublePressSeconds = 0.4;

    private readonly Queue<Change> _changes = new();
    private readonly List<KeyPress> _pressed = [];
    private (Key Key, double Time) _latestPress;
    private Button? _doublePressTarget;
    private IFocusable? _formerlyFocused;

    /// <summary>A key, or a text that was typed or is being composed.</summary>
    private readonly record struct Change(KeyPress Key, string? Typed = null, string? Composed = null);

    /// <summary>Escape or Alt+Left: closes what is on top, or goes back.</summary>
    public SceneEvent BackPressed { get; } = [];

    /// <summary>The control that hears the keys.</summary>
    public IFocusable? Focused { get; private set; }

    /// <summary>Where the keys are. Whoever has left a control with a key goes on from there.</summary>
    internal IFocusable? FocusPosition => Focused ?? _formerlyFocused;

    /// <summary>The view around the control that had the keys before. A list may have hidden that control when somebody
    /// scrolled on.</summary>
    internal ScrollView? FormerView { get; private set; }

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
        {
            if (pressed.Key == key)
                return true;
        }

        return false;
    }

    /// <summary>What the key leads to may listen to the same key: it waits for the next press.</summary>
    internal void Consume(Key key) => _pressed.RemoveAll(pressed => pressed.Key == key);

    /// <summary>What the first half of a double press has brought up gets nothing of the second half, as with a double
    /// click.</summary>
    internal bool AcceptsPress(Button button) => (_doublePressTarget ??= button) == button;

    public void Focus(IFocusable? control)
    {
        if (ReferenceEquals(Focused, control))
            return;
        var before = Focused;
        Focused = control;
        _formerlyFocused = before;
        FormerView = before is Component left ? FocusOrder.PageAround(left.Object) : null;
        before?.FocusChanged(false);
        // The one before may have chosen another while it left.
        if (ReferenceEquals(Focused, control))
            control?.FocusChanged(true);
    }

    /// <summary>Whoever has the keys loses them to a press elsewhere.</summary>
    internal void OnPointerPressed(SceneObject? hit)
    {
        if (Focused is Component { Object: var own } && hit != own && hit?.IsBelow(own) != true)
            Focus(null);
        _formerlyFocused = null;
        FormerView = null;
    }

    internal void Dispatch(Stage stage)
    {
        _pressed.Clear();
        if (Focused is Component { ActiveAndEnabled: false })
            Focus(null);
        if (_formerlyFocused is Component { ActiveAndEnabled: false })
            _formerlyFocused = null;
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
    private static bool ReceivesKeys(Stage stage, IFocusable control) =>
        control is TextField || control is Component seen && FocusOrder.IsReachable(stage, seen);

    private void Press(Stage stage, KeyPress key)
    {
        var now = stage.Clock.UnscaledTime;
        if (!key.IsRepeat && (key.Key != _latestPress.Key || now - _latestPress.Time >= DoublePressSeconds))
            _doublePressTarget = null;
        _latestPress = (key.Key, now);
        if (Focused is { } control && ReceivesKeys(stage, control) && control.KeyPressed(key))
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
