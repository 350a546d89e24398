namespace Engine;

/// What a handler is told about the pointer. Positions are surface pixels with the origin at the bottom left.
public sealed class PointerEvent
{
    public int Id { get; init; }
    public Vector2 Position { get; set; }

    /// Since the last event of this pointer.
    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    /// What was hit as the pointer went down.
    public SceneObject? Pressed { get; set; }

    /// What takes the drag that is going on.
    public SceneObject? Dragged { get; set; }

    public Vector2 Wheel { get; set; }

    /// Handlers read and set it, so that an event sent on to several counts only once.
    public bool Used { get; set; }
}
