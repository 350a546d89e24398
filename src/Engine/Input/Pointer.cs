namespace Engine;

/// <summary>Follows the mouse or one finger, and calls the handlers below it.</summary>
internal sealed class Pointer(int id, Vector2 position, DoubleClickFilter clicks)
{
    /// <summary>Logical pixels that a pointer has to move before a press becomes a drag.</summary>
    private const float DragDistance = 8;

    /// <summary>If the pointer moves further than this from where it was pressed, in logical pixels, the press is no
    /// click any more, even if the pointer comes back.</summary>
    private const float StrayDistance = 50;

    private SceneObject? _hovered;
    private SceneObject? _clickTarget;
    private SceneObject? _pointerUpTarget;

    public PointerEvent Event { get; } = new() { Id = id, Position = position };

    public bool IsDown { get; private set; }

    public void Process(PointerChange change, Stage stage)
    {
        Event.Delta = change.Position - Event.Position;
        Event.Position = change.Position;
        Event.Wheel = change.Wheel;
        Event.Handled = false;
        var hit = stage.Renderer.HitTest(change.Position)?.Object;
        switch (change.Phase)
        {
            case PointerPhase.Pressed:
                // The release got lost, as when the window was covered meanwhile.
                if (IsDown)
                    Release(hit, isCompleted: false);
                Hover(hit);
                var isMeant = clicks.TryAccept(hit, change, stage);
                if (isMeant)
                    stage.Keys.OnPointerPressed(hit);
                Press(isMeant ? hit : null);
                break;
            case PointerPhase.Moved:
                Hover(hit);
                if (IsDown)
                    Drag(DragDistance * stage.Surface.Density);
                break;
            case PointerPhase.Released or PointerPhase.Cancelled:
                if (IsDown)
                    Release(hit, isCompleted: change.Phase == PointerPhase.Released);
                Hover(id == 0 ? hit : null);
                break;
            case PointerPhase.Scrolled:
                var scrolled = HandlerDispatcher.NearestWithHandler<IPointerWheel>(hit);
                Send<IPointerWheel>(scrolled, static (h, e) => h.PointerWheel(e));
                break;
        }
    }

    public void Hover(SceneObject? hit)
    {
        var hovered = HandlerDispatcher.NearestWithHandler<IPointerEnter>(hit);
        if (hovered == _hovered)
            return;
        var previous = _hovered;
        _hovered = hovered;
        Send<IPointerExit>(previous, static (h, e) => h.PointerExit(e));
        Send<IPointerEnter>(hovered, static (h, e) => h.PointerEnter(e));
    }

    private void Press(SceneObject? hit)
    {
        IsDown = true;
        Event.PressPosition = Event.Position;
        Event.Pressed = hit;
        Event.Dragged = null;
        Event.DragAxis = null;
        _clickTarget = _pointerUpTarget = null;
        // Each list around the object may still be moving.
        for (var target = HandlerDispatcher.NearestWithHandler<IPotentialDrag>(hit); target is not null;
             target = HandlerDispatcher.NearestWithHandler<IPotentialDrag>(target.Parent))
        {
            Send<IPotentialDrag>(target, static (h, e) => h.PotentialDrag(e));
        }

        if (Event.Handled)
            return;
        _clickTarget = HandlerDispatcher.NearestWithHandler<IPointerClick>(hit);
        _pointerUpTarget = HandlerDispatcher.NearestWithHandler<IPointerUp>(hit);
        Send<IPointerDown>(HandlerDispatcher.NearestWithHandler<IPointerDown>(hit), static (h, e) => h.PointerDown(e));
    }

    private void Drag(float distance)
    {
        if (Event.Dragged is null)
        {
            var movement = Event.Position - Event.PressPosition;
            if (movement.Length() < distance)
                return;
            if (HandlerDispatcher.NearestWithHandler<IDrag>(Event.Pressed) is null)
            {
                CancelStrayed(movement.Length() / Stage.Running.Surface.Density);
                return;
            }

            Event.Dragged = FindDragTarget(MathF.Abs(movement.X) > MathF.Abs(movement.Y) ? 0 : 1);
            clicks.OnDragged();
            // A press that became another object's drag is no click any more.
            if (Event.Dragged != _clickTarget)
                _clickTarget = null;
            if (Event.Dragged != _pointerUpTarget)
                SendPointerUp(isCompleted: false);

            Send<IDragBegin>(Event.Dragged, static (h, e) => h.DragBegin(e));
        }

        Send<IDrag>(Event.Dragged, static (h, e) => h.Drag(e));
    }

    private void CancelStrayed(float distance)
    {
        if (distance < StrayDistance)
            return;
        _clickTarget = null;
        SendPointerUp(isCompleted: false);
    }

    /// <summary>Returns the nearest object that accepts drags along this axis. If no <see cref="IAxisDrag"/> accepts
    /// them, returns the nearest object that handles any drags.</summary>
    private SceneObject? FindDragTarget(int axis)
    {
        var first = HandlerDispatcher.NearestWithHandler<IDrag>(Event.Pressed);
        SceneObject? nearest = null;
        for (var target = first; target is not null;
             target = HandlerDispatcher.NearestWithHandler<IDrag>(target.Parent))
        {
            var axisHandler = HandlerDispatcher.FindHandler<IAxisDrag>(target);
            if (axisHandler is null || axisHandler.AcceptsDrag(axis))
                nearest ??= target;
            if (axisHandler?.AcceptsDrag(axis) == true)
                Event.DragAxis = axis;
        }

        return Event.DragAxis is null ? first : nearest;
    }

    private void Release(SceneObject? hit, bool isCompleted)
    {
        IsDown = false;
        SendPointerUp(isCompleted);
        if (isCompleted && _clickTarget is not null
            && _clickTarget == HandlerDispatcher.NearestWithHandler<IPointerClick>(hit))
        {
            Send<IPointerClick>(_clickTarget, static (h, e) => h.PointerClick(e));
        }

        Send<IDragEnd>(Event.Dragged, static (h, e) => h.DragEnd(e));
        var wasDragged = Event.Dragged is not null;
        Event.Pressed = Event.Dragged = _clickTarget = null;
        // The object below the pointer wasn't highlighted during the drag, so the pointer has to enter it anew.
        if (wasDragged)
            Hover(null);
    }

    private void SendPointerUp(bool isCompleted)
    {
        var released = _pointerUpTarget;
        _pointerUpTarget = null;
        Event.Handled = !isCompleted;
        Send<IPointerUp>(released, static (h, e) => h.PointerUp(e));
        Event.Handled = false;
    }

    private void Send<T>(SceneObject? target, Action<T, PointerEvent> call) where T : class =>
        HandlerDispatcher.Send(target, Event, call);
}
