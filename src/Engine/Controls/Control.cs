namespace Engine;

/// <summary>The base of all controls. It knows whether the control can be used, and in which state it is
/// shown.</summary>
public abstract class Control : Behaviour, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, IFocusable
{
    private bool _isInteractable = true;
    private bool _isPressed;
    private bool _isHovered;
    private bool _isFocused;

    public bool Interactable
    {
        get => _isInteractable;
        set
        {
            _isInteractable = value;
            RefreshState();
        }
    }

    /// <summary>Whether the control is for pointers only, such as a background that closes a popup. The Tab key skips
    /// it.</summary>
    public bool IsPointerOnly { get; init; }

    /// <summary>Whether the control is enabled, interactable, and in no group that disables it.</summary>
    public bool IsUsable => _isInteractable && ActiveAndEnabled && Group.AllowsInteraction(Object);

    public ControlState State { get; private set; }

    public SceneEvent<ControlState> StateChanged { get; init; } = [];

    public bool IsFocused => _isFocused;

    bool IFocusable.CanFocus => IsUsable && !IsPointerOnly;

    /// <summary>Updates the <see cref="State"/>. Also called when a group above the control has changed.</summary>
    internal void RefreshState()
    {
        var state = FindState();
        if (state == State)
            return;
        State = state;
        StateChanged.Raise(state);
    }

    public virtual void PointerDown(PointerEvent pointer)
    {
        _isPressed = IsUsable;
        RefreshState();
    }

    public virtual void PointerUp(PointerEvent pointer)
    {
        _isPressed = false;
        RefreshState();
    }

    public void PointerEnter(PointerEvent pointer)
    {
        // While something else is dragged, the controls below the pointer aren't highlighted.
        _isHovered = !pointer.IsPressedElsewhere(Object);
        RefreshState();
    }

    public void PointerExit(PointerEvent pointer)
    {
        _isHovered = false;
        RefreshState();
    }

    void IFocusable.FocusChanged(bool focused)
    {
        _isFocused = focused;
        RefreshState();
        FocusChangedStep(focused);
    }

    public virtual void TextTyped(string text) { }

    public virtual void TextComposed(string text) { }

    public virtual bool KeyPressed(KeyPress key) => false;

    /// <summary>Called when the control gets or loses the keyboard focus.</summary>
    protected virtual void FocusChangedStep(bool focused) { }

    protected internal override void EnableStep() => RefreshState();

    protected internal override void DisableStep()
    {
        _isPressed = _isHovered = false;
        if (_isFocused)
            Stage.Current?.Keys.Focus(null);
    }

    private ControlState FindState()
    {
        if (!_isInteractable || (ObjectOrNull is { } owner && !Group.AllowsInteraction(owner)))
            return ControlState.Disabled;
        if (_isPressed && _isHovered)
            return ControlState.Pressed;
        if (_isFocused)
            return ControlState.Focused;
        return _isHovered ? ControlState.Hovered : ControlState.Normal;
    }
}
