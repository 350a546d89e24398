namespace Orvo.UI.Visual;

// Drags, the wheel and keys, and stopping at a position.
public sealed partial class ScrollList
{
    private const int SnapFrames = 10;

    /// <summary>How many items a page key moves a list that always stops at an item.</summary>
    private const int PageKeySteps = 5;

    private PointerEvent? _lastDrag;

    /// <summary>The running animation to a position.</summary>
    private Routine? _snapRoutine;
    private int? _snapTarget;
    private float _pendingWheelSteps;

    public bool IsDragEnabled { get; private set; } = true;

    public override void DragBegin(PointerEvent pointer)
    {
        StopSnap();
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
            Snap(null);
        OnDragFinished.Raise(pointer.Delta);
    }

    /// <summary>Scrolls. A list that always stops at a position moves by one item.</summary>
    public override void PointerWheel(PointerEvent pointer)
    {
        if (!IsScrolling)
        {
            base.PointerWheel(pointer);
            return;
        }

        _pendingWheelSteps -= pointer.Wheel.Y;
        var steps = (int)_pendingWheelSteps;
        _pendingWheelSteps -= steps;
        MoveByItems(steps);
    }

    /// <summary>Stops following the drag.</summary>
    public void SuspendDrag()
    {
        Inertia = false;
        IsDragEnabled = false;
        StopMoving();
    }

    /// <summary>Follows the drag again, from the current position.</summary>
    public void ResumeDrag()
    {
        if (IsDragging && _lastDrag is not null)
            DragBegin(_lastDrag);
        Inertia = true;
        IsDragEnabled = true;
    }

    public override bool ScrollByKey(Key key)
    {
        // Goes to the ends of the whole list, not only of the part that exists.
        if (key is Key.Home or Key.End)
        {
            ScrollPosition = key == Key.Home ? 0 : _collection?.Count ?? 0;
            return true;
        }

        if (!IsScrolling)
            return base.ScrollByKey(key);
        var steps = key switch
        {
            Key.Up => -1,
            Key.Down => 1,
            Key.PageUp => -PageKeySteps,
            Key.PageDown => PageKeySteps,
            _ => 0,
        };
        MoveByItems(steps);
        return steps != 0;
    }

    /// <summary>Completes the animation, so that the list is at its target when it is shown again.</summary>
    protected override void DisableStep()
    {
        if (_snapRoutine is not null)
            RenderListFromPosition(_snapTarget ?? _selectedPosition);
        else if (IsScrolling && IsDragging)
            RenderListFromPosition(_selectedPosition);
        StopSnap();
        base.DisableStep();
    }

    private void MoveByItems(int positions)
    {
        if (positions == 0 || IsDragging || _collection is not { Count: > 0 } collection)
            return;
        var from = _snapRoutine is not null && _snapTarget is { } target ? target : _selectedPosition;
        Snap(Math.Clamp(from + positions, 0, collection.Count - 1));
    }

    /// <summary>Scrolls to a position, or to the selected one if null, which can still change meanwhile.</summary>
    private void Snap(int? target)
    {
        StopMoving();
        StopSnap();
        _snapTarget = target;
        _snapRoutine = StartRoutine(AnimateSnap());
    }

    private IEnumerator<Wait> AnimateSnap()
    {
        var start = ScrollPosition;
        for (var i = 0; i < SnapFrames; i++)
        {
            RenderListFromPosition(start + ((_snapTarget ?? _selectedPosition) - start) * i / SnapFrames);
            yield return Wait.NextFrame;
        }

        RenderListFromPosition(_snapTarget ?? _selectedPosition);
        _snapRoutine = null;
    }

    private void StopSnap()
    {
        _snapRoutine?.Stop();
        _snapRoutine = null;
    }
}
