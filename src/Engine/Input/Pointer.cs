namespace Engine;

/// <summary>What the mouse or one finger is doing, and to whom.</summary>
internal sealed class Pointer(int id, Vector2 place, QuickClicks clicks)
{
    /// <summary>Logical pixels that a pointer has to move before a press becomes a drag.</summary>
    private const float DragDistance = 8;

    private SceneObject? _hovered;
    private SceneObject? _clickable;
    private SceneObject? _released;

    public PointerEvent Event { get; } = new() { Id = id, Position = place };

    public bool IsDown { get; private set; }

    public void Follow(PointerChange change, Stage stage)
    {
        Event.Delta = change.Position - Event.Position;
        Event.Position = change.Position;
        Event.Wheel = change.Wheel;
        Event.Handled = false;
        var hit = stage.Painter.Hit(change.Position)?.Object;
        switch (change.Phase)
        {
            case PointerPhase.Pressed:
                // Its release got lost, as when the window was covered meanwhile.
                if (IsDown)
                    Release(hit, counts: false);
                Hover(hit);
                var isMeant = clicks.IsMeant(hit, change, stage);
                if (isMeant)
                    stage.Keys.PressedOn(hit);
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
        _clickable = _released = null;
        // A list may lie in another that moves.
        for (var at = PointerCalls.HandlerOf<IDragReady>(hit); at is not null;
             at = PointerCalls.HandlerOf<IDragReady>(at.Parent))
            Send<IDragReady>(at, static (h, e) => h.DragReady(e));
        if (Event.Handled)
            return;
        _clickable = PointerCalls.HandlerOf<IPointerClick>(hit);
        _released = PointerCalls.HandlerOf<IPointerUp>(hit);
        Send<IPointerDown>(PointerCalls.HandlerOf<IPointerDown>(hit), static (h, e) => h.PointerDown(e));
    }

    private void Drag(float distance)
    {
        if (Event.Dragged is null)
        {
            var way = Event.Position - Event.PressPosition;
            if (way.Length() < distance || PointerCalls.HandlerOf<IDrag>(Event.Pressed) is null)
                return;
            Event.Dragged = ChooseDragged(MathF.Abs(way.X) > MathF.Abs(way.Y) ? 0 : 1);
            clicks.Dragged();
            // A press that becomes somebody else's drag is no click any more.
            if (Event.Dragged != _clickable)
                _clickable = null;
            if (Event.Dragged != _released)
                SendUp(counts: false);

            Send<IDragBegin>(Event.Dragged, static (h, e) => h.DragBegin(e));
        }

        Send<IDrag>(Event.Dragged, static (h, e) => h.Drag(e));
    }

    /// <summary>The nearest that takes this way. If nobody minds the way, it is free, and the nearest of all has
    /// it.</summary>
    private SceneObject? ChooseDragged(int axis)
    {
        var first = PointerCalls.HandlerOf<IDrag>(Event.Pressed);
        SceneObject? nearest = null;
        for (var at = first; at is not null; at = PointerCalls.HandlerOf<IDrag>(at.Parent))
        {
            var along = PointerCalls.HandlerOn<IDragAlong>(at);
            if (along is null || along.TakesDrag(axis))
                nearest ??= at;
            if (along?.TakesDrag(axis) == true)
                Event.DragAxis = axis;
        }

        return Event.DragAxis is null ? first : nearest;
    }

    private void Release(SceneObject? hit, bool counts)
    {
        IsDown = false;
        SendUp(counts);
        if (counts && _clickable is not null && _clickable == PointerCalls.HandlerOf<IPointerClick>(hit))
            Send<IPointerClick>(_clickable, static (h, e) => h.PointerClick(e));
        Send<IDragEnd>(Event.Dragged, static (h, e) => h.DragEnd(e));
        var wasDragged = Event.Dragged is not null;
        Event.Pressed = Event.Dragged = _clickable = null;
        // What it was dragged onto may light up from now on.
        if (wasDragged)
            Hover(null);
    }

    private void SendUp(bool counts)
    {
        var released = _released;
        _released = null;
        Event.Handled = !counts;
        Send<IPointerUp>(released, static (h, e) => h.PointerUp(e));
        Event.Handled = false;
    }

    private void Send<T>(SceneObject? target, Action<T, PointerEvent> call) where T : class =>
        PointerCalls.Send(target, Event, call);
}
