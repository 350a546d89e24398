namespace Engine;

/// <summary>The font, size and spacing of a text. Sizes are in the units of the interface.</summary>
public readonly record struct TextStyle(
    float Size,
    FontWeight Weight = FontWeight.Regular,
    float LineHeight = 0,
    float LetterSpacing = 0,
    bool Tabular = false,
    HorizontalAlignment Align = HorizontalAlignment.Left,
    bool Capitals = false);
