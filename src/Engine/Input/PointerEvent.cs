namespace Engine;

/// <summary>Describes a pointer to its handlers. Positions are surface pixels with the origin at the bottom left. There
/// is one instance for each pointer. A handler may keep it, and pass it on later to begin a new drag where the pointer
/// is then.</summary>
public sealed class PointerEvent
{
    public int Id { get; init; }
    public Vector2 Position { get; set; }

    /// <summary>Movement since the previous event of this pointer.</summary>
    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>The object that was hit as the pointer went down.</summary>
    public SceneObject? Pressed { get; set; }

    /// <summary>The object that handles the current drag.</summary>
    public SceneObject? Dragged { get; set; }

    /// <summary>The axis of the drag as it began: 0 horizontal, 1 vertical. Null if no <see cref="IAxisDrag"/> has
    /// accepted it.</summary>
    public int? DragAxis { get; set; }

    /// <summary>How many notches the wheel was turned, to the right and away from the user.</summary>
    public Vector2 Wheel { get; set; }

    /// <summary>Set by the handler that has used the event, so that later ones leave it. A release that is no click,
    /// because the press became a drag or was interrupted, has it set from the beginning.</summary>
    public bool Handled { get; set; }

    /// <summary>Whether the event is being passed to the handlers of all objects above at the moment.</summary>
    internal bool IsBubbling { get; set; }

    /// <summary>Whether the pointer is down, and was pressed neither on this object nor below it.</summary>
    public bool IsPressedElsewhere(SceneObject target) =>
        Pressed is { } pressed && pressed != target && !pressed.IsBelow(target);
}
