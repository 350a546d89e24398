using System.Globalization;

namespace Engine;

/// <summary>A length in units, in sizes of the type, or in parts of the width.</summary>
internal readonly record struct Length(float Value, LengthUnit Unit = LengthUnit.Units)
{
    /// <summary>"30", "30px", "1.5em" or "20%".</summary>
    public static Length? Parse(string text)
    {
        var (number, unit) = text.EndsWith("em") ? (text[..^2], LengthUnit.Em)
            : text.EndsWith('%') ? (text[..^1], LengthUnit.Percent)
            : (text.EndsWith("px") ? text[..^2] : text, LengthUnit.Units);
        var isNumber = float.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out var value);
        return isNumber && float.IsFinite(value) ? new Length(value, unit) : null;
    }

    /// <summary>A part of an endless width is nothing.</summary>
    public float ToUnits(float size, float width) => Unit switch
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
