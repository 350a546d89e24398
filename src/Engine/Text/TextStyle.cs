namespace Engine;

/// <summary>The font, size and spacing of a text. Sizes are in the units of the interface.</summary>
/// <param name="LineHeight">The distance between baselines, or 0 for that of the typeface.</param>
/// <param name="Tabular">Whether all digits have the same width, so that numbers below one another align.</param>
public readonly record struct TextStyle(
    float Size,
    FontWeight Weight = FontWeight.Regular,
    float LineHeight = 0,
    float LetterSpacing = 0,
    bool Tabular = false,
    HorizontalAlignment Align = HorizontalAlignment.Left,
    bool Capitals = false);
