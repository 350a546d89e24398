namespace Engine;

/// <summary>A control that is on or off, alone or in a group of which only one is on.</summary>
public sealed class Toggle : Control, IPointerClick
{
    private bool _isOn;
    private ToggleGroup? _group;

    public SceneEvent<bool> Changed { get; init; } = [];

    /// <summary>Shown while the toggle is on.</summary>
    public SceneObject? Mark { get; set; }

    /// <summary>Whether the toggle is on. Setting it raises <see cref="Changed"/>, except in an initialiser.</summary>
    public bool IsOn
    {
        get => _isOn;
        set => Set(value, raise: true);
    }

    public ToggleGroup? Group
    {
        get => _group;
        set
        {
            _group?.Leave(this);
            _group = value;
            _group?.Join(this);
        }
    }

    public void SetWithoutEvent(bool isOn) => Set(isOn, raise: false);

    public void PointerClick(PointerEvent pointer) => Press();

    public override bool KeyPressed(KeyPress key)
    {
        // A choice that is already made leaves the key to the page, where Space may pause what plays.
        if (!key.IsActivation || (_isOn && _group?.MustStayOn(this) == true))
            return false;
        if (!key.IsRepeat)
            Press();
        return true;
    }

    protected internal override void EnableStep()
    {
        base.EnableStep();
        Show();
    }

    protected internal override void DestroyStep() => Group = null;

    private void Press()
    {
        if (IsUsable)
            IsOn = !IsOn;
    }

    private void Set(bool isOn, bool raise)
    {
        if (_isOn == isOn || (!isOn && _group?.MustStayOn(this) == true))
            return;
        _isOn = isOn;
        Show();
        if (isOn)
            _group?.TurnOffOthers(this, raise);
        if (raise && ObjectOrNull is not null)
            Changed.Raise(isOn);
    }

    private void Show()
    {
        if (Mark is not null)
            Mark.Active = _isOn;
    }
}
