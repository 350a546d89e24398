/*
 * Decides once, when a drag begins, whether this view takes the gesture, and keeps the answer in a
 * flag that later moves and the end check. For an accepted gesture, each step raises its event
 * before the base class handles the drag.
 */
namespace Spare;

/// <summary>A scroll view that passes drags along the other axis to the view around it.</summary>
public sealed class LeakyScrollRect : ScrollView
{
    private bool _gestureActive;

    public SceneEvent<PointerEvent> OnBeginDrag { get; init; } = new();

    public SceneEvent<PointerEvent> OnDrag { get; init; } = new();

    public SceneEvent<PointerEvent> OnEndDrag { get; init; } = new();

    public override void DragBegin(PointerEvent pointer)
    {
        var distance = pointer.Position - pointer.PressPosition;
        // Equal distances count as horizontal: (5, -5) gives axis 0, (3, -8) gives axis 1.
        _gestureActive = AcceptsDrag(MathF.Abs(distance.X) < MathF.Abs(distance.Y) ? 1 : 0);
        if (!_gestureActive)
            return;
        OnBeginDrag.Raise(pointer);
        base.DragBegin(pointer);
    }

    public override void Drag(PointerEvent pointer)
    {
        if (!_gestureActive)
            return;
        OnDrag.Raise(pointer);
        base.Drag(pointer);
    }

    public override void DragEnd(PointerEvent pointer)
    {
        if (!_gestureActive)
            return;
        _gestureActive = false;
        OnEndDrag.Raise(pointer);
        base.DragEnd(pointer);
    }
}
