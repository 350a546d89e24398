namespace Engine;

/// Authored data names these, or gives their numbers.
public enum VerticalAlignment
{
    Top,
    Middle,
    Bottom,

    /// The first baseline stands in the middle.
    Baseline,

    /// Centred by what is seen.
    Geometry,

    /// Centred by the height of the capitals.
    Capline,
}
