namespace Engine;

/// Authored data names these, or gives their numbers.
public enum HorizontalAlignment
{
    Left,
    Center,
    Right,

    /// Full lines reach from edge to edge; the last one does not.
    Justified,

    /// All lines reach from edge to edge.
    Flush,

    /// Centred by what is seen, not by the room that the characters take.
    Geometry,
}
