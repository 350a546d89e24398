namespace Engine;

/// <summary>How the lines of a text are aligned. Authored templates and texts contain these names or numbers, so they
/// have to stay.</summary>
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
