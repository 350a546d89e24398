namespace Engine;

/// <summary>A value in a range, set by dragging along the rectangle.</summary>
public sealed class Slider : Control, IAxisDrag, ISlider
{
    private float _min;
    private float _max = 1;
    private float _value;

    /// <summary>The value that was set last, before it was limited to the range.</summary>
    private float _rawValue;

    public SceneEvent<float> Changed { get; init; } = [];

    /// <summary>Raised when the slider is pressed. <see cref="EditEnded"/> is raised when it is released.</summary>
    public SceneEvent EditBegan { get; init; } = [];
    public SceneEvent EditEnded { get; init; } = [];

    public float Min { get => _min; set => SetRange(value, _max); }

    public float Max { get => _max; set => SetRange(_min, value); }

    /// <summary>Whether the slider is pressed, also while the pointer is outside the rectangle.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>Whether the slider runs from bottom to top.</summary>
    public bool IsVertical { get; set; }

    /// <summary>The rectangle that reaches from the start to the value.</summary>
    public RectNode? FillRect { get; set; }

    /// <summary>The rectangle that is centred at the value.</summary>
    public RectNode? Knob { get; set; }

    public float Value
    {
        get => _value;
        set => Set(value, raise: true);
    }

    /// <summary>The value as a part of the range, from 0 to 1.</summary>
    public float Fraction => _max == _min ? 0 : (_value - _min) / (_max - _min);

    SceneEvent<float> ISlider.OnValueChanged => Changed;

    private int Axis => IsVertical ? 1 : 0;

    public void SetWithoutEvent(float value) => Set(value, raise: false);

    void ISlider.Set(float value, bool sendCallback) => Set(value, sendCallback);

    public override void PointerDown(PointerEvent pointer)
    {
        base.PointerDown(pointer);
        IsHeld = IsUsable;
        if (!IsHeld)
            return;
        EditBegan.Raise();
        SetFromPointer(pointer);
    }

    /// <summary>Ends the edit, also if the slider has stopped being interactable meanwhile.</summary>
    public override void PointerUp(PointerEvent pointer)
    {
        base.PointerUp(pointer);
        if (!IsHeld)
            return;
        IsHeld = false;
        EditEnded.Raise();
    }

    public bool AcceptsDrag(int axis) => axis == Axis;

    /// <summary>Sets the value from the pointer, unless the press has only stopped a scrolling list around the
    /// slider.</summary>
    public void Drag(PointerEvent pointer)
    {
        if (IsHeld)
            SetFromPointer(pointer);
    }

    public override bool KeyPressed(KeyPress key)
    {
        if (!IsUsable || key.Alt)
            return false;
        // An arrow key moves the value by a twentieth of the range.
        var step = (_max - _min) / 20;
        switch (key.Key)
        {
            case Key.Left or Key.Down:
                Value -= step;
                return true;
            case Key.Right or Key.Up:
                Value += step;
                return true;
            case Key.Home:
                Value = _min;
                return true;
            case Key.End:
                Value = _max;
                return true;
            default:
                return false;
        }
    }

    protected internal override void EnableStep()
    {
        base.EnableStep();
        ShowValue();
    }

    /// <summary>Forgets the press, since a disabled component isn't told of the release. <see cref="EditEnded"/> isn't
    /// raised then.</summary>
    protected internal override void DisableStep()
    {
        IsHeld = false;
        base.DisableStep();
    }

    private void SetFromPointer(PointerEvent pointer)
    {
        if (!IsUsable || Rect.ToLocal(pointer.Position) is not { } local)
            return;
        Value = _min + (_max - _min) * Math.Clamp((local[Axis] - Rect.Min[Axis]) / Math.Max(1, Rect.Size[Axis]), 0, 1);
    }

    private void SetRange(float min, float max)
    {
        _min = min;
        _max = max;
        // Initialisers may set the value before its range.
        Set(ObjectOrNull is null ? _rawValue : _value, raise: true);
        ShowValue();
    }

    private void Set(float value, bool raise)
    {
        _rawValue = value;
        value = Math.Clamp(value, Math.Min(_min, _max), Math.Max(_min, _max));
        if (value == _value)
            return;
        _value = value;
        ShowValue();
        if (raise && ObjectOrNull is not null)
            Changed.Raise(value);
    }

    private void ShowValue()
    {
        if (FillRect is not null)
            FillRect.AnchorMax = WithAxis(FillRect.AnchorMax, Fraction);
        if (Knob is not null)
        {
            Knob.AnchorMin = WithAxis(Knob.AnchorMin, Fraction);
            Knob.AnchorMax = WithAxis(Knob.AnchorMax, Fraction);
        }
    }

    private Vector2 WithAxis(Vector2 vector, float value)
    {
        vector[Axis] = value;
        return vector;
    }
}
