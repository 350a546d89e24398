namespace Engine;

/// <summary>The font, size and spacing of a text. Sizes are in the units of the interface. A line height of 0 is that
/// of the typeface, and tabular digits have the same width.</summary>
public readonly record struct TextStyle(
    float Size,
    FontWeight Weight = FontWeight.Regular,
    float LineHeight = 0,
    float LetterSpacing = 0,
    bool Tabular = false,
    HorizontalAlignment Align = HorizontalAlignment.Left,
    bool Capitals = false);
