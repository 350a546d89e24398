namespace Engine;

/// What tags change for the characters between them.
internal readonly record struct CharStyle(
    FontWeight Weight, float Size, bool Italic = false, float Rise = 0, Colour? Colour = null, Length Width = default);

/// A length in units, in sizes of the type, or in parts of the width.
internal readonly record struct Length(float Value, LengthUnit Unit = LengthUnit.Units)
{
    /// A part of an endless width is nothing.
    public float In(float size, float width) => Unit switch
    {
        LengthUnit.Em => Value * size,
        LengthUnit.Percent => float.IsInfinity(width) ? 0 : Value * width / 100,
        _ => Value,
    };
}

internal enum LengthUnit
{
    Units,
    Em,
    Percent,
}
