namespace Orvo.UI.Visual;

/// What the finger does, and what follows when it lets go.
public sealed partial class ScrollList
{
    private const int SnapFrames = 10;

    private PointerEvent? _lastDrag;
    private Routine? _snap;

    public bool IsDragEnabled { get; private set; } = true;

    public override void DragBegin(PointerEvent pointer)
    {
        _snap?.Stop();
        base.DragBegin(pointer);
    }

    public override void Drag(PointerEvent pointer)
    {
        _lastDrag = pointer;
        if (!IsDragEnabled)
            return;
        base.Drag(pointer);
        OnDragDelta.Raise(pointer.Delta);
    }

    public override void DragEnd(PointerEvent pointer)
    {
        base.DragEnd(pointer);
        if (IsScrolling)
        {
            StopMoving();
            _snap?.Stop();
            _snap = StartRoutine(ScrollSnap());
        }

        OnDragFinished.Raise(pointer.Delta);
    }

    /// The content stays where it is, whatever the finger does.
    public void SuspendDrag()
    {
        Inertia = false;
        IsDragEnabled = false;
        StopMoving();
    }

    /// It follows the finger again, from where it is now.
    public void ResumeDrag()
    {
        if (IsDragging && _lastDrag is not null)
            DragBegin(_lastDrag);
        Inertia = true;
        IsDragEnabled = true;
    }

    private IEnumerator<Wait> ScrollSnap()
    {
        var start = ScrollPosition;
        for (var i = 0; i < SnapFrames; i++)
        {
            RenderListFromPosition(start + (_selectedPosition - start) * i / SnapFrames);
            yield return Wait.NextFrame;
        }

        RenderListFromPosition(_selectedPosition);
    }
}
