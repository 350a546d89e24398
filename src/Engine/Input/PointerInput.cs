namespace Engine;

/// Turns what mice and fingers do into calls on the nearest handler at or above the topmost graphic below them.
public sealed class PointerInput
{
    /// Logical pixels that a pointer has to move before a press becomes a drag.
    private const float DragDistance = 8;

    private readonly Queue<PointerChange> _changes = new();
    private readonly Dictionary<int, Pointer> _pointers = [];

    /// What one pointer is doing.
    private sealed class Pointer(int id)
    {
        public PointerEvent Event { get; } = new() { Id = id };
        public SceneObject? Hovered { get; set; }
        public SceneObject? Clickable { get; set; }
        public SceneObject? Draggable { get; set; }
        public bool IsDown { get; set; }
    }

    /// Every change, before it is handed to the objects; for gestures and raw touches.
    public event Action<PointerChange>? Changed;

    /// The host hands in what the mouse or finger did since the last frame.
    public void Post(PointerChange change) => _changes.Enqueue(change);

    /// Calls all handlers of a kind on the objects above this one, nearest first.
    public static void SendUp<T>(SceneObject from, Action<T> call) where T : class
    {
        for (var at = from.Parent; at is not null; at = at.Parent)
            foreach (var handler in at.GetAll<T>().ToArray())
                Call(handler, call);
    }

    /// Gives the drag that is going on to another object, as if it had begun there.
    public void TakeDrag(PointerEvent pointer, SceneObject target)
    {
        if (!_pointers.TryGetValue(pointer.Id, out var state) || !state.IsDown)
            return;
        if (pointer.Dragged is { } before && before != target)
            Send<IDragEnd>(before, h => h.DragEnd(pointer));
        state.Draggable = pointer.Dragged = target;
        Send<IDragBegin>(target, h => h.DragBegin(pointer));
    }

    internal void Dispatch(Stage stage)
    {
        for (var count = _changes.Count; count > 0; count--)
        {
            var change = _changes.Dequeue();
            if (!_pointers.TryGetValue(change.Id, out var pointer))
                _pointers[change.Id] = pointer = new Pointer(change.Id) { Event = { Position = change.Position } };
            var data = pointer.Event;
            data.Delta = change.Position - data.Position;
            data.Position = change.Position;
            data.Wheel = change.Wheel;
            data.Used = false;
            Changed?.Invoke(change);
            var hit = stage.Painter.Hit(change.Position)?.Object;
            switch (change.Phase)
            {
                case PointerPhase.Pressed:
                    Hover(pointer, hit);
                    // Whoever had the keys loses them to a press elsewhere.
                    if (stage.Keys.Focused is Component focused && hit != focused.Object && hit?.IsBelow(focused.Object) != true)
                        stage.Keys.Focus(null);
                    Press(pointer, hit);
                    break;
                case PointerPhase.Moved:
                    Hover(pointer, hit);
                    Drag(pointer, stage.Surface.Density);
                    break;
                case PointerPhase.Released or PointerPhase.Cancelled:
                    Release(pointer, change.Phase == PointerPhase.Released ? hit : null);
                    // A finger is gone when it is lifted; a mouse stays where it is.
                    if (change.Id != 0)
                        Hover(pointer, null);
                    break;
                case PointerPhase.Scrolled:
                    Send<IWheel>(HandlerOf<IWheel>(hit), h => h.Wheel(data));
                    break;
            }
        }
    }

    private static void Press(Pointer pointer, SceneObject? hit)
    {
        var data = pointer.Event;
        pointer.IsDown = true;
        data.PressPosition = data.Position;
        data.Pressed = HandlerOf<IPointerDown>(hit);
        data.Dragged = null;
        pointer.Clickable = HandlerOf<IPointerClick>(hit);
        pointer.Draggable = HandlerOf<IDrag>(hit);
        Send<IPointerDown>(data.Pressed, h => h.PointerDown(data));
    }

    private static void Drag(Pointer pointer, float density)
    {
        var data = pointer.Event;
        if (!pointer.IsDown || pointer.Draggable is null)
            return;
        if (data.Dragged is null)
        {
            if ((data.Position - data.PressPosition).Length() < DragDistance * density)
                return;
            data.Dragged = pointer.Draggable;
            // A press that becomes somebody else's drag is no click any more.
            if (pointer.Draggable != pointer.Clickable)
            {
                Send<IPointerUp>(data.Pressed, h => h.PointerUp(data));
                data.Pressed = null;
                pointer.Clickable = null;
            }

            Send<IDragBegin>(data.Dragged, h => h.DragBegin(data));
        }

        Send<IDrag>(data.Dragged, h => h.Drag(data));
    }

    private static void Release(Pointer pointer, SceneObject? hit)
    {
        if (!pointer.IsDown)
            return;
        var data = pointer.Event;
        pointer.IsDown = false;
        Send<IPointerUp>(data.Pressed, h => h.PointerUp(data));
        if (pointer.Clickable is not null && pointer.Clickable == HandlerOf<IPointerClick>(hit))
            Send<IPointerClick>(pointer.Clickable, h => h.PointerClick(data));
        if (data.Dragged is not null)
            Send<IDragEnd>(data.Dragged, h => h.DragEnd(data));
        data.Pressed = data.Dragged = pointer.Clickable = pointer.Draggable = null;
    }

    private static void Hover(Pointer pointer, SceneObject? hit)
    {
        var hovered = HandlerOf<IPointerEnter>(hit);
        if (hovered == pointer.Hovered)
            return;
        var before = pointer.Hovered;
        pointer.Hovered = hovered;
        Send<IPointerExit>(before, h => h.PointerExit(pointer.Event));
        Send<IPointerEnter>(hovered, h => h.PointerEnter(pointer.Event));
    }

    private static SceneObject? HandlerOf<T>(SceneObject? hit) where T : class
    {
        for (var at = hit; at is not null; at = at.Parent)
            foreach (var component in at.Components)
                if (component is T && component.ActiveAndEnabled)
                    return at;
        return null;
    }

    private static void Send<T>(SceneObject? target, Action<T> call) where T : class
    {
        if (target is not { Exists: true, Doomed: false })
            return;
        foreach (var component in target.Components.ToArray())
            if (component is T handler && component.ActiveAndEnabled)
                Call(handler, call);
    }

    private static void Call<T>(T handler, Action<T> call)
    {
        try
        {
            call(handler);
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, handler?.ToString());
        }
    }
}
