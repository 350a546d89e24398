namespace Engine;

/// <summary>Authored data names these, or gives their numbers.</summary>
public enum VerticalAlignment
{
    Top,
    Middle,
    Bottom,

    /// <summary>The first baseline stands in the middle.</summary>
    Baseline,

    /// <summary>Centred by what is seen.</summary>
    Geometry,

    /// <summary>Centred by the height of the capitals.</summary>
    Capline,
}
