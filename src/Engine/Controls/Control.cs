namespace Engine;

/// <summary>The base of all controls. It knows whether the control can be used, and in which state it is
/// shown.</summary>
public abstract class Control : Behaviour, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IFocusable
{
    private bool _interactable = true;
    private bool _pressed;
    private bool _hovered;
    private bool _focused;

    public bool Interactable
    {
        get => _interactable;
        set
        {
            _interactable = value;
            Refresh();
        }
    }

    /// <summary>Whether the Tab key skips the control, because other keys do the same.</summary>
    public bool IsPointerOnly { get; init; }

    /// <summary>Whether the control is enabled, interactable, and in no group that disables it.</summary>
    public bool IsUsable => _interactable && ActiveAndEnabled && Group.AllowsInteraction(Object);

    public ControlState State { get; private set; }

    public SceneEvent<ControlState> StateChanged { get; init; } = [];

    public bool IsFocused => _focused;

    bool IFocusable.CanFocus => IsUsable && !IsPointerOnly;

    /// <summary>Called when something above the control has changed, such as a group.</summary>
    internal void Refresh()
    {
        var state = FindState();
        if (state == State)
            return;
        State = state;
        StateChanged.Raise(state);
    }

    public virtual void PointerDown(PointerEvent pointer)
    {
        _pressed = IsUsable;
        Refresh();
    }

    public virtual void PointerUp(PointerEvent pointer)
    {
        _pressed = false;
        Refresh();
    }

    public void PointerEnter(PointerEvent pointer)
    {
        // While something else is dragged, the controls below the pointer aren't highlighted.
        _hovered = !pointer.IsPressedElsewhere(Object);
        Refresh();
    }

    public void PointerExit(PointerEvent pointer)
    {
        _hovered = false;
        Refresh();
    }

    void IFocusable.FocusChanged(bool focused)
    {
        _focused = focused;
        Refresh();
        FocusChangedStep(focused);
    }

    public virtual void TextTyped(string text) { }

    public virtual void TextComposed(string text) { }

    public virtual bool KeyPressed(KeyPress key) => false;

    /// <summary>Called when the control gets or loses the keyboard focus.</summary>
    protected virtual void FocusChangedStep(bool focused) { }

    protected internal override void EnableStep() => Refresh();

    protected internal override void DisableStep()
    {
        _pressed = _hovered = false;
        if (_focused)
            Stage.Current?.Keys.Focus(null);
    }

    private ControlState FindState()
    {
        if (!_interactable || (ObjectOrNull is { } owner && !Group.AllowsInteraction(owner)))
            return ControlState.Disabled;
        if (_pressed && _hovered)
            return ControlState.Pressed;
        if (_focused)
            return ControlState.Focused;
        return _hovered ? ControlState.Hovered : ControlState.Normal;
    }
}
