namespace Engine;

/// <summary>A value between two others, set by dragging along the rectangle.</summary>
public sealed class Slider : Control, IAxisDrag, ISlider
{
    private float _min;
    private float _max = 1;
    private float _value;
    private float _rawValue;

    public SceneEvent<float> Changed { get; init; } = [];

    /// <summary>A finger takes hold of the slider, and lets it go.</summary>
    public SceneEvent EditBegan { get; init; } = [];
    public SceneEvent EditEnded { get; init; } = [];

    public float Min { get => _min; set => SetRange(value, _max); }

    public float Max { get => _max; set => SetRange(_min, value); }

    /// <summary>From press to release, however far the finger strays from the rectangle meanwhile.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>Runs from bottom to top.</summary>
    public bool Vertical { get; set; }

    /// <summary>Is stretched from the beginning to the value.</summary>
    public RectNode? Filled { get; set; }

    /// <summary>Stands at the value.</summary>
    public RectNode? Knob { get; set; }

    public float Value
    {
        get => _value;
        set => Set(value, raise: true);
    }

    /// <summary>The value as a part of the way, from 0 to 1.</summary>
    public float Part => _max == _min ? 0 : (_value - _min) / (_max - _min);

    SceneEvent<float> ISlider.OnValueChanged => Changed;

    private int Axis => Vertical ? 1 : 0;

    public void SetWithoutEvent(float value) => Set(value, raise: false);

    void ISlider.Set(float value, bool sendCallback) => Set(value, sendCallback);

    public override void PointerDown(PointerEvent pointer)
    {
        base.PointerDown(pointer);
        IsHeld = IsUsable;
        if (!IsHeld)
            return;
        EditBegan.Raise();
        MoveTo(pointer);
    }

    /// <summary>What has begun ends, also where nobody may use the slider any more.</summary>
    public override void PointerUp(PointerEvent pointer)
    {
        base.PointerUp(pointer);
        if (!IsHeld)
            return;
        IsHeld = false;
        EditEnded.Raise();
    }

    public bool AcceptsDrag(int axis) => axis == Axis;

    /// <summary>A finger that has stopped the list around the slider does not hold it.</summary>
    public void Drag(PointerEvent pointer)
    {
        if (IsHeld)
            MoveTo(pointer);
    }

    public override bool KeyPressed(KeyPress key)
    {
        if (!IsUsable || key.Alt)
            return false;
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
        Show();
    }

    /// <summary>What is out of sight hears of no release.</summary>
    protected internal override void DisableStep()
    {
        IsHeld = false;
        base.DisableStep();
    }

    private void MoveTo(PointerEvent pointer)
    {
        if (!IsUsable || Rect.ToLocal(pointer.Position) is not { } local)
            return;
        Value = _min + (_max - _min) * Math.Clamp((local[Axis] - Rect.Min[Axis]) / Math.Max(1, Rect.Size[Axis]), 0, 1);
    }

    private void SetRange(float min, float max)
    {
        _min = min;
        _max = max;
        // An initialiser may give the value before its range.
        Set(ObjectOrNull is null ? _rawValue : _value, raise: true);
        Show();
    }

    private void Set(float value, bool raise)
    {
        _rawValue = value;
        value = Math.Clamp(value, Math.Min(_min, _max), Math.Max(_min, _max));
        if (value == _value)
            return;
        _value = value;
        Show();
        if (raise && ObjectOrNull is not null)
            Changed.Raise(value);
    }

    private void Show()
    {
        if (Filled is not null)
            Filled.AnchorMax = WithAxis(Filled.AnchorMax, Part);
        if (Knob is not null)
        {
            Knob.AnchorMin = WithAxis(Knob.AnchorMin, Part);
            Knob.AnchorMax = WithAxis(Knob.AnchorMax, Part);
        }
    }

    private Vector2 WithAxis(Vector2 place, float along)
    {
        place[Axis] = along;
        return place;
    }
}
