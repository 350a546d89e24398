using System.Globalization;

namespace Orvo.Templating;

/// <summary>Converts the texts of a template to values of the required type.</summary>
internal static class TemplateValues
{
    public static T Read<T>(string text) => (T)Read(typeof(T), text);

    public static object Read(Type type, string text)
    {
        var invariant = CultureInfo.InvariantCulture;
        if (type == typeof(string))
            return text;
        if (type.IsEnum)
            return Enum.Parse(type, text);
        if (type == typeof(bool))
            return text is not ("" or "False");
        if (type == typeof(float))
            return ParseFloat(text);
        if (type == typeof(double))
            return double.Parse(text, NumberStyles.Float, invariant);
        if (type == typeof(int))
            return int.Parse(text, NumberStyles.Integer, invariant);
        if (type == typeof(long))
            return long.Parse(text, NumberStyles.Integer, invariant);
        if (type == typeof(Colour))
            return ReadColour(text);
        if (type == typeof(Colour32))
            return (Colour32)ReadColour(text);
        if (type == typeof(CornerRadius))
            return new CornerRadius(ParseFloat(text));
        return ReadNumbers(type, text);
    }

    /// <summary>Reads a value of several numbers. The parts are in the alphabetical order of their names, so w comes
    /// before x, y and z.</summary>
    private static object ReadNumbers(Type type, string text)
    {
        var words = Words(text);
        if (type == typeof(Vector2))
            return new Vector2(N(0), N(1));
        if (type == typeof(Vector3))
            return new Vector3(N(0), N(1), N(2));
        if (type == typeof(Vector4))
            return new Vector4(N(1), N(2), N(3), N(0));
        if (type == typeof(Quaternion))
            return new Quaternion(N(1), N(2), N(3), N(0));
        if (type == typeof(Padding))
            return new Padding(N(0), N(1), N(2), N(3));
        // A region is written as two opposite corners.
        if (type == typeof(Region))
            return new Region(N(0), N(1), N(2) - N(0), N(3) - N(1));
        if (type == typeof(Matrix4x4))
        {
            return new Matrix4x4(
                N(0), N(1), N(2), N(3), N(4), N(5), N(6), N(7), N(8), N(9), N(10), N(11), N(12), N(13), N(14), N(15));
        }

        throw new NotSupportedException($"{type.Name} is not read from a text.");

        // Further numbers are ignored.
        float N(int index) => ParseFloat(words[index]);
    }

    /// <summary>Splits at white space. Two spaces in a row have an empty word between them.</summary>
    public static string[] Words(string text) => text.Split(default(char[]));

    private static Colour ReadColour(string text)
    {
        if (Colour.TryParse(text, out var colour))
            return colour;
        Log.Warning($"Could not parse {text} as Color hex string");
        return Colour.White;
    }

    public static float ParseFloat(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
}
