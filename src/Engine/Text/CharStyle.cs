namespace Engine;

/// What tags change for the characters between them.
internal readonly record struct CharStyle(
    FontWeight Weight, float Size, bool Italic = false, float Rise = 0, Colour? Colour = null, Length Width = default);
