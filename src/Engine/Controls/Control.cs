namespace Engine;

/// <summary>What all controls share: whether they may be used now, and how they look while they are.</summary>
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

    /// <summary>The Tab key passes by: what a press does here, keys do without it.</summary>
    public bool IsPointerOnly { get; init; }

    /// <summary>By its own flag and all groups above.</summary>
    public bool IsUsable => _interactable && ActiveAndEnabled && Group.AllowsInteraction(Object);

    public ControlState State { get; private set; }

    /// <summary>For whatever shows the states.</summary>
    public SceneEvent<ControlState> StateChanged { get; init; } = [];

    public bool IsFocused => _focused;

    bool IFocusable.CanFocus => IsUsable && !IsPointerOnly;

    /// <summary>Takes over what has changed around it, as a group above that says no.</summary>
    internal void Refresh()
    {
        var state = !_interactable || ObjectOrNull is { } own && !Group.AllowsInteraction(own) ? ControlState.Disabled
            : _pressed && _hovered ? ControlState.Pressed
            : _focused ? ControlState.Focused
            : _hovered ? ControlState.Hovered
            : ControlState.Normal;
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
        // While something is dragged, nothing lights up on the way.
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
        FocusedStep(focused);
    }

    public virtual void TextTyped(string text) { }

    public virtual void TextComposed(string text) { }

    public virtual bool KeyPressed(KeyPress key) => false;

    /// <summary>The control got the keys, or has lost them.</summary>
    protected virtual void FocusedStep(bool focused) { }

    protected internal override void EnableStep() => Refresh();

    protected internal override void DisableStep()
    {
        _pressed = _hovered = false;
        if (_focused)
            Stage.Current?.Keys.Focus(null);
    }
}
