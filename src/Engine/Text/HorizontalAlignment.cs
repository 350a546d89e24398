namespace Engine;

/// <summary>Authored data names these, or gives their numbers.</summary>
public enum HorizontalAlignment
{
    Left,
    Center,
    Right,

    /// <summary>Full lines reach from edge to edge; the last one does not.</summary>
    Justified,

    /// <summary>All lines reach from edge to edge.</summary>
    Flush,

    /// <summary>Centred by what is seen, not by the room that the characters take.</summary>
    Geometry,
}
