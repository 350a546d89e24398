namespace Engine;

/// <summary>Follows the mouse or one finger, and calls the handlers below it.</summary>
internal sealed class Pointer(int id, Vector2 place, DoubleClickFilter clicks)
{
    /// <summary>Logical pixels that a pointer has to move before a press becomes a drag.</summary>
    private const float DragDistance = 8;

    /// <summary>Logical pixels after which a press is no click any more, even if the pointer comes back.</summary>
    private const float StrayDistance = 50;

    private SceneObject? _hovered;
    private SceneObject? _clickTarget;
    private SceneObject? _pointerUpTarget;

    public PointerEvent Event { get; } = new() { Id = id, Position = place };

    public bool IsDown { get; private set; }

    public void Process(PointerChange change, Stage stage)
    {
        Event.Delta = change.Position - Event.Position;
        Event.Position = change.Position;
        Event.Wheel = change.Wheel;
        Event.Handled = false;
        var hit = stage.Renderer.Hit(change.Position)?.Object;
        switch (change.Phase)
        {
            case PointerPhase.Pressed:
                // The release got lost, as when the window was covered meanwhile.
                if (IsDown)
                    Release(hit, counts: false);
                Hover(hit);
                var isMeant = clicks.Accepts(hit, change, stage);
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
                    Release(hit, counts: change.Phase == PointerPhase.Released);
                Hover(id == 0 ? hit : null);
                break;
            case PointerPhase.Scrolled:
                Send<IWheel>(PointerCalls.HandlerOf<IWheel>(hit), static (h, e) => h.Wheel(e));
                break;
        }
    }

    public void Hover(SceneObject? hit)
    {
        var hovered = PointerCalls.HandlerOf<IPointerEnter>(hit);
        if (hovered == _hovered)
            return;
        var before = _hovered;
        _hovered = hovered;
        Send<IPointerExit>(before, static (h, e) => h.PointerExit(e));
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
        for (var at = PointerCalls.HandlerOf<IPotentialDrag>(hit); at is not null;
             at = PointerCalls.HandlerOf<IPotentialDrag>(at.Parent))
        {
            Send<IPotentialDrag>(at, static (h, e) => h.PotentialDrag(e));
        }

        if (Event.Handled)
            return;
        _clickTarget = PointerCalls.HandlerOf<IPointerClick>(hit);
        _pointerUpTarget = PointerCalls.HandlerOf<IPointerUp>(hit);
        Send<IPointerDown>(PointerCalls.HandlerOf<IPointerDown>(hit), static (h, e) => h.PointerDown(e));
    }

    private void Drag(float distance)
    {
        if (Event.Dragged is null)
        {
            var way = Event.Position - Event.PressPosition;
            if (way.Length() < distance)
                return;
            if (PointerCalls.HandlerOf<IDrag>(Event.Pressed) is null)
            {
                CancelStrayed(way.Length() / Stage.Running.Surface.Density);
                return;
            }

            Event.Dragged = FindDragTarget(MathF.Abs(way.X) > MathF.Abs(way.Y) ? 0 : 1);
            clicks.OnDragged();
            // A press that became another object's drag is no click any more.
            if (Event.Dragged != _clickTarget)
                _clickTarget = null;
            if (Event.Dragged != _pointerUpTarget)
                SendPointerUp(counts: false);

            Send<IDragBegin>(Event.Dragged, static (h, e) => h.DragBegin(e));
        }

        Send<IDrag>(Event.Dragged, static (h, e) => h.Drag(e));
    }

    private void CancelStrayed(float distance)
    {
        if (distance < StrayDistance)
            return;
        _clickTarget = null;
        SendPointerUp(counts: false);
    }

    /// <summary>The nearest object that accepts drags along this axis. If no object depends on the axis, it is the
    /// nearest that handles drags at all.</summary>
    private SceneObject? FindDragTarget(int axis)
    {
        var first = PointerCalls.HandlerOf<IDrag>(Event.Pressed);
        SceneObject? nearest = null;
        for (var at = first; at is not null; at = PointerCalls.HandlerOf<IDrag>(at.Parent))
        {
            var along = PointerCalls.HandlerOn<IAxisDrag>(at);
            if (along is null || along.AcceptsDrag(axis))
                nearest ??= at;
            if (along?.AcceptsDrag(axis) == true)
                Event.DragAxis = axis;
        }

        return Event.DragAxis is null ? first : nearest;
    }

    private void Release(SceneObject? hit, bool counts)
    {
        IsDown = false;
        SendPointerUp(counts);
        if (counts && _clickTarget is not null && _clickTarget == PointerCalls.HandlerOf<IPointerClick>(hit))
            Send<IPointerClick>(_clickTarget, static (h, e) => h.PointerClick(e));
        Send<IDragEnd>(Event.Dragged, static (h, e) => h.DragEnd(e));
        var wasDragged = Event.Dragged is not null;
        Event.Pressed = Event.Dragged = _clickTarget = null;
        // The object below the pointer may show that from now on.
        if (wasDragged)
            Hover(null);
    }

    private void SendPointerUp(bool counts)
    {
        var released = _pointerUpTarget;
        _pointerUpTarget = null;
        Event.Handled = !counts;
        Send<IPointerUp>(released, static (h, e) => h.PointerUp(e));
        Event.Handled = false;
    }

    private void Send<T>(SceneObject? target, Action<T, PointerEvent> call) where T : class =>
        PointerCalls.Send(target, Event, call);
}
