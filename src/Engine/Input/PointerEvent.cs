namespace Engine;

/// <summary>What a handler is told about the pointer. Positions are surface pixels with the origin at the bottom left.
/// There is one for each pointer; it may be kept, and handed in again to begin a drag anew where the pointer is
/// then.</summary>
public sealed class PointerEvent
{
    public int Id { get; init; }
    public Vector2 Position { get; set; }

    /// <summary>Since the last event of this pointer.</summary>
    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>What was hit as the pointer went down.</summary>
    public SceneObject? Pressed { get; set; }

    /// <summary>What takes the drag that is going on.</summary>
    public SceneObject? Dragged { get; set; }

    /// <summary>Which way the drag went as it began: 0 across, 1 up or down. None if nobody below the pointer
    /// minds.</summary>
    public int? DragAxis { get; set; }

    /// <summary>Notches to the right, and away from the user.</summary>
    public Vector2 Wheel { get; set; }

    /// <summary>Handlers read and set it, so that an event sent on to several counts only once. A release that must not
    /// count as a click, since the press became a drag or was cut short, is used from the beginning.</summary>
    public bool Handled { get; set; }

    /// <summary>While somebody passes it on to everybody above.</summary>
    internal bool IsBubbling { get; set; }

    /// <summary>Whether the pointer is held down, and that began neither on this object nor below it.</summary>
    public bool IsPressedElsewhere(SceneObject target) =>
        Pressed is { } pressed && pressed != target && !pressed.IsBelow(target);
}
