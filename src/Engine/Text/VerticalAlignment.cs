namespace Engine;

/// <summary>Authored data has these names or numbers.</summary>
public enum VerticalAlignment
{
    Top,
    Middle,
    Bottom,

    /// <summary>The first baseline is in the middle.</summary>
    Baseline,

    /// <summary>Centred by the visible shapes of the letters.</summary>
    Geometry,

    /// <summary>Centred by the height of the capital letters.</summary>
    Capline,
}
