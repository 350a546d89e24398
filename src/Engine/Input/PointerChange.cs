namespace Engine;

public enum PointerPhase
{
    Moved,
    Pressed,
    Released,
    Cancelled,
    Scrolled,
}

/// One thing that a mouse or finger did, at a place in surface pixels with the origin at the bottom left.
/// Mouse and touch are one stream; the left button is one touch with the id 0.
public readonly record struct PointerChange(PointerPhase Phase, Vector2 Position, int Id = 0, Vector2 Wheel = default)
{
    /// The press belongs to a double click, as its second half or one after that.
    public bool IsRepeated { get; init; }
}
