using System.Globalization;

namespace Engine;

/// <summary>A length in units, relative to the font size, or relative to the width.</summary>
internal readonly record struct Length(float Value, LengthUnit Unit = LengthUnit.Units)
{
    /// <summary>Reads a length such as "30", "30px", "1.5em" or "20%". Returns null for anything else.</summary>
    public static Length? Parse(string text)
    {
        var (number, unit) = text.EndsWith("em") ? (text[..^2], LengthUnit.Em)
            : text.EndsWith('%') ? (text[..^1], LengthUnit.Percent)
            : (text.EndsWith("px") ? text[..^2] : text, LengthUnit.Units);
        var isNumber = float.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out var value);
        return isNumber && float.IsFinite(value) ? new Length(value, unit) : null;
    }

    /// <summary>Converts to units. Relative to an infinite width it is 0.</summary>
    public float ToUnits(float fontSize, float width) => Unit switch
    {
        LengthUnit.Em => Value * fontSize,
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
