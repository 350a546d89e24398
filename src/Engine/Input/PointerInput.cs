namespace Engine;

/// <summary>Dispatches what mice and fingers do to the nearest handler, at or above the topmost graphic below the
/// pointer.</summary>
public sealed class PointerInput
{
    private readonly Queue<PointerChange> _changes = new();
    private readonly Dictionary<int, Pointer> _pointers = [];
    private readonly List<PointerChange> _touches = [];
    private readonly DoubleClickFilter _clicks = new();

    /// <summary>The changes of fingers and of the pressed mouse since the last frame, whatever lies below
    /// them.</summary>
    public IReadOnlyList<PointerChange> Touches => _touches;

    /// <summary>The position of the mouse; null before it has moved, or if there is none.</summary>
    public Vector2? MousePosition => _pointers.TryGetValue(0, out var mouse) ? mouse.Event.Position : null;

    internal bool IsAnyDown => _pointers.Values.Any(static pointer => pointer.IsDown);

    /// <summary>Raised with the position of each press, before its handlers are called.</summary>
    public SceneEvent<Vector2> Pressing { get; } = [];

    /// <summary>Queues a change for the next frame.</summary>
    public void Post(PointerChange change) => _changes.Enqueue(change);

    /// <summary>Calls all handlers of a kind on the objects above this one, the nearest first. While they run, further
    /// calls with the same event do nothing.</summary>
    public static void Bubble<T>(SceneObject from, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        if (pointer.IsBubbling)
            return;
        pointer.IsBubbling = true;
        for (var ancestor = from.Parent; ancestor is not null; ancestor = ancestor.Parent)
            HandlerDispatcher.Send(ancestor, pointer, call);
        pointer.IsBubbling = false;
    }

    internal void Dispatch(Stage stage)
    {
        _touches.Clear();
        if (_changes.Count == 0)
            UpdateHover(stage);
        for (var count = _changes.Count; count > 0; count--)
        {
            var change = _changes.Dequeue();
            // Of several movements within a frame, only the last one counts.
            if (change.Phase == PointerPhase.Moved && _changes.TryPeek(out var next) &&
                next.Phase == PointerPhase.Moved && next.Id == change.Id)
            {
                continue;
            }

            if (!_pointers.TryGetValue(change.Id, out var pointer))
                _pointers[change.Id] = pointer = new Pointer(change.Id, change.Position, _clicks);
            if (pointer.IsDown || change.Phase == PointerPhase.Pressed)
                _touches.Add(change);
            if (change.Phase == PointerPhase.Pressed)
                Pressing.Raise(change.Position);
            pointer.Process(change, stage);
            // A finger is gone once it is lifted, but a mouse stays where it is.
            if (change.Id != 0 && change.Phase is (PointerPhase.Released or PointerPhase.Cancelled))
                _pointers.Remove(change.Id);
        }
    }

    /// <summary>Updates the hovered object while the mouse rests, since the objects below it may have moved.</summary>
    private void UpdateHover(Stage stage)
    {
        if (stage.Renderer.ChangedAreas.Count > 0 && _pointers.TryGetValue(0, out var mouse))
            mouse.Hover(stage.Renderer.HitTest(mouse.Event.Position)?.Object);
    }
}
