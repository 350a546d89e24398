namespace Engine;

/// The corners of what is seen of a character, and whether there is anything to see.
public readonly record struct CharBox(Vector2 Min, Vector2 Max, bool IsBlank);
