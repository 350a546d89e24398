namespace Engine;

/// <summary>Where a text lies in a rectangle that is higher. Authored templates contain these names or numbers, so they
/// have to stay.</summary>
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
