namespace Engine;

// Handles the pointer.
public sealed partial class TextField
{
    private const double DoubleClickSeconds = 0.4;
    /// <summary>The largest distance between two clicks that belong together, in logical pixels.</summary>
    private const float MaxDoubleClickDistance = 5;

    private int _clicks;
    private double _lastPressTime = double.MinValue;
    private Vector2 _lastPressPosition;

    /// <summary>A single press places the caret, a double one selects a word, a triple one everything.</summary>
    public override void PointerDown(PointerEvent pointer)
    {
        base.PointerDown(pointer);
        if (!IsUsable)
            return;
        Activate();
        var now = Stage.Running.Clock.UnscaledTime;
        var isRepeated = now - _lastPressTime < DoubleClickSeconds &&
            (pointer.Position - _lastPressPosition).Length() < MaxDoubleClickDistance * Stage.Running.Surface.Density;
        _clicks = isRepeated ? _clicks + 1 : 1;
        _lastPressTime = now;
        _lastPressPosition = pointer.Position;
        var index = IndexAt(pointer);
        if (_clicks == 1)
            Select(index, index);
        else if (_clicks == 2 && Content != FieldContent.Password)
            Select(TextBoundaries.FindWordStart(Text, index), TextBoundaries.FindWordEnd(Text, index));
        else
            SelectAll();
    }

    /// <summary>Implemented so that the click doesn't reach an object below; the press has done everything.</summary>
    public void PointerClick(PointerEvent pointer) { }

    public void Drag(PointerEvent pointer)
    {
        if (IsFocused)
            Select(_editor.Anchor, IndexAt(pointer));
    }

    private int IndexAt(PointerEvent pointer) =>
        Label.Rect.ToLocal(pointer.Position) is { } local
            ? Math.Min(Text.Length, Label.Layout.IndexAt(new(local.X - Label.Rect.Min.X, 0)))
            : 0;
}
