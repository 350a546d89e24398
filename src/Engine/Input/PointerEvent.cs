namespace Engine;

/// What a handler is told about the pointer. Positions are surface pixels with the origin at the bottom left.
/// There is one for each pointer; it may be kept, and handed in again to begin a drag anew where the pointer is then.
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

    /// Which way the drag went as it began: 0 across, 1 up or down. None if nobody below the pointer minds.
    public int? DragAxis { get; set; }

    /// Notches to the right, and away from the user.
    public Vector2 Wheel { get; set; }

    /// Handlers read and set it, so that an event sent on to several counts only once. A release that must not count
    /// as a click, since the press became a drag or was cut short, is used from the beginning.
    public bool Used { get; set; }

    /// While somebody passes it on to everybody above.
    internal bool IsSentUp { get; set; }

    /// Whether the pointer is held down, and that began neither on this object nor below it.
    public bool IsPressedElsewhere(SceneObject target) =>
        Pressed is { } pressed && pressed != target && !pressed.IsBelow(target);
}
