using System.Globalization;

namespace Engine;

/// Red, green, blue and alpha from 0 to 1, not premultiplied.
public readonly record struct Colour(float R, float G, float B, float A = 1)
{
    public static readonly Colour White = new(1, 1, 1);
    public static readonly Colour Black = new(0, 0, 0);
    public static readonly Colour Clear = new(0, 0, 0, 0);

    private static readonly Dictionary<string, string> Names = new(StringComparer.OrdinalIgnoreCase)
    {
        ["black"] = "#000000", ["white"] = "#FFFFFF", ["red"] = "#FF0000", ["green"] = "#008000",
        ["blue"] = "#0000FF", ["yellow"] = "#FFFF00", ["orange"] = "#FFA500", ["purple"] = "#800080",
        ["cyan"] = "#00FFFF", ["magenta"] = "#FF00FF", ["grey"] = "#808080", ["gray"] = "#808080",
        ["silver"] = "#C0C0C0", ["maroon"] = "#800000", ["navy"] = "#000080", ["teal"] = "#008080",
        ["olive"] = "#808000", ["lime"] = "#00FF00", ["aqua"] = "#00FFFF", ["fuchsia"] = "#FF00FF",
        ["brown"] = "#A52A2A", ["lightblue"] = "#ADD8E6", ["darkblue"] = "#0000A0", ["transparent"] = "#00000000",
    };

    public Colour WithAlpha(float alpha) => this with { A = alpha };

    /// "#" with 3, 4, 6 or 8 digits, or a name.
    public static Colour Parse(string text) =>
        TryParse(text, out var colour) ? colour : throw new FormatException($"\"{text}\" is not a colour.");

    public static bool TryParse(string text, out Colour colour)
    {
        colour = default;
        if (Names.TryGetValue(text, out var named))
            text = named;
        if (!text.StartsWith('#'))
            return false;
        var digits = text[1..];
        if (digits.Length is 3 or 4)
            digits = string.Concat(digits.Select(d => $"{d}{d}"));
        if (digits.Length == 6)
            digits += "FF";
        if (digits.Length != 8 ||
            !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
            return false;
        colour = new(Part(24), Part(16), Part(8), Part(0));
        return true;

        float Part(int shift) => (bits >> shift & 255) / 255f;
    }

    /// Hue, saturation and value from 0 to 1.
    public static Colour FromHsv(float hue, float saturation, float value)
    {
        return new(Part(5), Part(3), Part(1));

        float Part(int offset)
        {
            var place = (offset + hue * 6) % 6;
            return value - value * saturation * Math.Clamp(Math.Min(place, 4 - place), 0, 1);
        }
    }

    public (float Hue, float Saturation, float Value) ToHsv()
    {
        var (max, min) = (Math.Max(R, Math.Max(G, B)), Math.Min(R, Math.Min(G, B)));
        var range = max - min;
        var hue = range == 0 ? 0
            : max == R ? (G - B) / range
            : max == G ? 2 + (B - R) / range
            : 4 + (R - G) / range;
        return ((hue + 6) % 6 / 6, max == 0 ? 0 : range / max, max);
    }
}
