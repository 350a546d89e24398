namespace Engine;

/// <summary>Authored data has these names or numbers.</summary>
public enum HorizontalAlignment
{
    Left,
    Center,
    Right,

    /// <summary>All lines but the last are stretched to the full width.</summary>
    Justified,

    /// <summary>All lines are stretched to the full width.</summary>
    Flush,

    /// <summary>Centred by the visible shapes of the letters instead of their advance widths.</summary>
    Geometry,
}
