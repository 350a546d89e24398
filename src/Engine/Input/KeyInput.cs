namespace Engine;

/// <summary>Dispatches keys and typed text, first to the focused control.</summary>
public sealed class KeyInput
{
    /// <summary>The maximum time between the two presses of a double press.</summary>
    private const double DoublePressSeconds = 0.4;

    private readonly Queue<Change> _changes = new();
    private readonly List<KeyPress> _pressed = [];
    private (Key Key, double Time) _latestPress;
    private Button? _doublePressTarget;
    private IFocusable? _formerlyFocused;

    /// <summary>A key, or text that was typed or is being composed.</summary>
    private readonly record struct Change(KeyPress Key, string? Typed = null, string? Composed = null);

    /// <summary>Raised by Escape or Alt+Left, which close the topmost popup or go back.</summary>
    public SceneEvent BackPressed { get; } = [];

    /// <summary>The control that receives the keys.</summary>
    public IFocusable? Focused { get; private set; }

    /// <summary>The control from which the Tab key moves on: the focused one, or the last one that had the
    /// focus.</summary>
    internal IFocusable? FocusPosition => Focused ?? _formerlyFocused;

    /// <summary>The scroll view around the control that had the focus before. The Tab key continues in it if that
    /// control is gone, as when the user has scrolled on.</summary>
    internal ScrollView? FormerView { get; private set; }

    /// <summary>Whether a key that goes back went down in this frame.</summary>
    public bool IsBackPressed => _pressed.Exists(static p => p.IsBack);

    /// <summary>Queues a key for the next frame.</summary>
    public void Post(KeyPress key) => _changes.Enqueue(new(key));

    public void PostText(string text) => _changes.Enqueue(new(default, Typed: text));

    public void PostComposition(string text) => _changes.Enqueue(new(default, Composed: text));

    /// <summary>Whether the key went down in this frame, and no control has used it.</summary>
    public bool IsPressed(Key key)
    {
        foreach (var pressed in _pressed)
        {
            if (pressed.Key == key)
                return true;
        }

        return false;
    }

    /// <summary>Hides the key for the rest of the frame, so that a page which it has opened doesn't handle it,
    /// too.</summary>
    internal void Consume(Key key) => _pressed.RemoveAll(pressed => pressed.Key == key);

    /// <summary>Called when a key presses a button. Returns whether the press is meant for it: the second half of a
    /// double press counts only for the button that had the first half, not for one that has appeared since.</summary>
    internal bool TryClaimPress(Button button)
    {
        if (button.CountsDoubleClickOnce && _doublePressTarget == button)
            return false;
        _doublePressTarget ??= button;
        return _doublePressTarget == button;
    }

    public void Focus(IFocusable? control)
    {
        if (ReferenceEquals(Focused, control))
            return;
        var previous = Focused;
        Focused = control;
        _formerlyFocused = previous;
        FormerView = previous is Component component ? FocusOrder.FindPageView(component.Object) : null;
        previous?.FocusChanged(false);
        // The control that has lost the focus may have given it to another one.
        if (ReferenceEquals(Focused, control))
            control?.FocusChanged(true);
    }

    /// <summary>Focuses the control below an object that stands at a point of the surface, if there is one.</summary>
    public void FocusAt(SceneObject root, Vector2 point) => Focus(FocusOrder.FindControlAt(root, point));

    /// <summary>Takes the focus away from a control when the pointer is pressed elsewhere.</summary>
    internal void OnPointerPressed(SceneObject? hit)
    {
        if (Focused is Component { Object: var focusedObject } && hit != focusedObject
            && hit?.IsBelow(focusedObject) != true)
        {
            Focus(null);
        }

        _formerlyFocused = null;
        FormerView = null;
    }

    internal void Dispatch(Stage stage)
    {
        _pressed.Clear();
        if (Focused is Component { ActiveAndEnabled: false })
            Focus(null);
        if (_formerlyFocused is Component { ActiveAndEnabled: false } hidden)
        {
            _formerlyFocused = null;
            // A pause button may have taken the place of the play button that was pressed.
            if (Focused is null && hidden.Exists && hidden.Object.Parent is { ActiveInTree: true } parent)
                FocusAt(parent, hidden.Rect.WorldMiddle);
        }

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

    /// <summary>Whether the focused control receives the keys. One that is covered by a popup keeps the focus, but gets
    /// no keys until the popup is gone. A text field always gets them.</summary>
    private static bool ReceivesKeys(Stage stage, IFocusable control) =>
        control is TextField || (control is Component component && FocusOrder.IsReachable(stage, component));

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
            FocusOrder.MoveFocus(stage, key.Shift ? -1 : 1);
        else if (key is { IsBack: true, IsRepeat: false })
            BackPressed.Raise();
        else
            FocusOrder.HandleUnusedKey(stage, key);
    }
}
