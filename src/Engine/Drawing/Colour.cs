using System.Globalization;

namespace Engine;

/// <summary>Red, green, blue and alpha from 0 to 1, not premultiplied.</summary>
public readonly record struct Colour(float R, float G, float B, float A = 1)
{
    public static readonly Colour White = new(1, 1, 1);
    public static readonly Colour Black = new(0, 0, 0);
    public static readonly Colour Clear = new(0, 0, 0, 0);

    public Colour WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>Blends two colours: the first at 0, the second at 1.</summary>
    public static Colour Lerp(Colour a, Colour b, float amount) => new(
        a.R + (b.R - a.R) * amount, a.G + (b.G - a.G) * amount, a.B + (b.B - a.B) * amount, a.A + (b.A - a.A) * amount);

    /// <summary>Reads a colour: "#" with 3, 4, 6 or 8 digits, or a CSS colour name.</summary>
    public static Colour Parse(string text) =>
        TryParse(text, out var colour) ? colour : throw new FormatException("Can't parse color: " + text);

    public static bool TryParse(string text, out Colour colour)
    {
        colour = default;
        if (!text.StartsWith('#'))
            return TryFindName(text, out colour);
        var digits = text[1..];
        if (digits.Length is 3 or 4)
            digits = string.Concat(digits.Select(d => $"{d}{d}"));
        if (digits.Length == 6)
            digits += "FF";
        if (digits.Length != 8 ||
            !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
        {
            return false;
        }

        colour = new(Channel(24), Channel(16), Channel(8), Channel(0));
        return true;

        float Channel(int shift) => (bits >> shift & 255) / 255f;
    }

    private static bool TryFindName(string name, out Colour colour)
    {
        var named = System.Drawing.Color.FromName(name.Replace("grey", "gray", StringComparison.OrdinalIgnoreCase));
        colour = new Colour32(named.R, named.G, named.B, named.A);
        return named is { IsKnownColor: true, IsSystemColor: false };
    }

    /// <summary>Makes a colour from hue, saturation and value, each from 0 to 1.</summary>
    public static Colour FromHsv(float hue, float saturation, float value)
    {
        // The three channels follow the same curve over the hue, each shifted by a third of the colour circle.
        return new(Channel(5), Channel(3), Channel(1));

        float Channel(int offset)
        {
            var sector = (offset + hue * 6) % 6;
            return value - value * saturation * Math.Clamp(Math.Min(sector, 4 - sector), 0, 1);
        }
    }

    public (float Hue, float Saturation, float Value) ToHsv()
    {
        var max = Math.Max(R, Math.Max(G, B));
        var min = Math.Min(R, Math.Min(G, B));
        var range = max - min;
        var hue = range == 0 ? 0
            : max == R ? (G - B) / range
            : max == G ? 2 + (B - R) / range
            : 4 + (R - G) / range;
        return ((hue + 6) % 6 / 6, max == 0 ? 0 : range / max, max);
    }
}
