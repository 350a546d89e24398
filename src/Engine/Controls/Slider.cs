namespace Engine;

/// A value between two others, set by dragging along the rectangle.
public sealed class Slider : Control, IDragBegin, IDrag
{
    private float _min;
    private float _max = 1;
    private float _value;

    public SceneEvent<float> Changed { get; init; } = [];

    public float Min { get => _min; set => (_min, Value) = (value, _value); }

    public float Max { get => _max; set => (_max, Value) = (value, _value); }

    public bool WholeNumbers { get; set; }

    /// Runs from bottom to top.
    public bool Vertical { get; set; }

    /// Is stretched from the beginning to the value.
    public RectNode? Filled { get; set; }

    /// Stands at the value.
    public RectNode? Knob { get; set; }

    public float Value
    {
        get => _value;
        set => Set(value, raise: true);
    }

    /// The value as a part of the way, from 0 to 1.
    public float Part => _max == _min ? 0 : (_value - _min) / (_max - _min);

    public void SetWithoutEvent(float value) => Set(value, raise: false);

    public override void PointerDown(PointerEvent pointer)
    {
        base.PointerDown(pointer);
        Follow(pointer);
    }

    public void DragBegin(PointerEvent pointer) { }

    public void Drag(PointerEvent pointer) => Follow(pointer);

    public override bool KeyPressed(KeyPress key)
    {
        var step = WholeNumbers ? 1 : (_max - _min) / 20;
        switch (key.Key)
        {
            case Key.Left or Key.Down when IsUsable && !key.Alt:
                Value -= step;
                return true;
            case Key.Right or Key.Up when IsUsable && !key.Alt:
                Value += step;
                return true;
            default:
                return false;
        }
    }

    protected internal override void EnableStep() => Show();

    private void Follow(PointerEvent pointer)
    {
        if (!IsUsable || Rect.ToLocal(pointer.Position) is not { } local)
            return;
        var axis = Vertical ? 1 : 0;
        Value = _min + (_max - _min) * Math.Clamp((local[axis] - Rect.Min[axis]) / Math.Max(1, Rect.Size[axis]), 0, 1);
    }

    private void Set(float value, bool raise)
    {
        value = Math.Clamp(WholeNumbers ? MathF.Round(value) : value, Math.Min(_min, _max), Math.Max(_min, _max));
        if (value == _value)
            return;
        _value = value;
        Show();
        if (raise)
            Changed.Raise(value);
    }

    private void Show()
    {
        var axis = Vertical ? 1 : 0;
        if (Filled is not null)
        {
            var max = Filled.AnchorMax;
            max[axis] = Part;
            Filled.AnchorMax = max;
        }

        if (Knob is not null)
        {
            var (min, max) = (Knob.AnchorMin, Knob.AnchorMax);
            min[axis] = max[axis] = Part;
            (Knob.AnchorMin, Knob.AnchorMax) = (min, max);
        }
    }
}
