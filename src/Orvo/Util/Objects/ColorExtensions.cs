using System.Globalization;

namespace Orvo.Core.Extensions;

public static class ColorExtensions
{
    public static Colour ColorWithAlpha(this Colour color, float alpha) => color.WithAlpha(alpha);

    /// <summary>Multiplies red, green and blue. The result is opaque.</summary>
    public static Colour Multiply(this Colour color, float value) =>
        new(color.R * value, color.G * value, color.B * value);

    /// <summary>Multiplies two colours, as when one is seen through the other.</summary>
    public static Colour Multiply(this Colour color, Colour other) =>
        new(color.R * other.R, color.G * other.G, color.B * other.B, color.A * other.A);

    public static string ToHexString(this Colour c) =>
        $"#{(int)(c.R * 255):X2}{(int)(c.G * 255):X2}{(int)(c.B * 255):X2}";

    /// <summary>Parses six hexadecimal digits after "#", "0x" or nothing. Anything else is black.</summary>
    public static Colour FromHexString(string hexString)
    {
        var digits = hexString.StartsWith('#') ? hexString[1..]
            : hexString.StartsWith("0x", StringComparison.Ordinal) ? hexString[2..]
            : hexString;
        return uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var number)
            ? new Colour32((byte)(number >> 16), (byte)(number >> 8), (byte)number)
            : Colour.Black;
    }
}
