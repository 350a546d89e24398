namespace Engine;

/// <summary>What a mouse or a finger has done.</summary>
public enum PointerPhase
{
    Moved,
    Pressed,
    Released,
    Cancelled,
    Scrolled,
}

/// <summary>A movement, press, release or scroll, in surface pixels with the origin at the bottom left. The left mouse
/// button counts as a finger with the id 0.</summary>
public readonly record struct PointerChange(PointerPhase Phase, Vector2 Position, int Id = 0, Vector2 Wheel = default)
{
    /// <summary>Whether the press belongs to a double click, as its second half or one after that.</summary>
    public bool IsRepeated { get; init; }
}
