namespace Engine;

/// <summary>The kind of a <see cref="PointerChange"/>.</summary>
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
    /// <summary>Whether this is the second press of a double click, or a later one of several quick clicks.</summary>
    public bool IsRepeated { get; init; }
}
