namespace Engine;

public enum PointerPhase
{
    Moved,
    Pressed,
    Released,
    Cancelled,
    Scrolled,
}

/// <summary>One thing that a mouse or finger did, at a place in surface pixels with the origin at the bottom left.
/// Mouse and touch are one stream; the left button is one touch with the id 0.</summary>
public readonly record struct PointerChange(PointerPhase Phase, Vector2 Position, int Id = 0, Vector2 Wheel = default)
{
    /// <summary>The press belongs to a double click, as its second half or one after that.</summary>
    public bool IsRepeated { get; init; }
}
