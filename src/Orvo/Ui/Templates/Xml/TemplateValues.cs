using System.Globalization;

namespace Orvo.Templating;

/// <summary>What a text of a template means depends on the type that is wanted.</summary>
internal static class TemplateValues
{
    /// <summary>As a text stands in a template, without a template.</summary>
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
        if (type == typeof(Radii))
            return new Radii(ParseFloat(text));
        return Numbers(type, text);
    }

    /// <summary>Components come in the order of their names, so that four begin with w.</summary>
    private static object Numbers(Type type, string text)
    {
        var n = Array.ConvertAll(Words(text), ParseFloat);
        if (type == typeof(Vector2))
            return new Vector2(n[0], n[1]);
        if (type == typeof(Vector3))
            return new Vector3(n[0], n[1], n[2]);
        if (type == typeof(Vector4))
            return new Vector4(n[1], n[2], n[3], n[0]);
        if (type == typeof(Quaternion))
            return new Quaternion(n[1], n[2], n[3], n[0]);
        if (type == typeof(Padding))
            return new Padding(n[0], n[1], n[2], n[3]);
        if (type == typeof(Region))
            return new Region(n[0], n[1], n[2] - n[0], n[3] - n[1]);
        if (type == typeof(Matrix4x4))
            return new Matrix4x4(
                n[0], n[1], n[2], n[3], n[4], n[5], n[6], n[7], n[8], n[9], n[10], n[11], n[12], n[13], n[14], n[15]);
        throw new NotSupportedException($"{type.Name} is not read from a text.");
    }

    /// <summary>Between any white space; two blanks in a row have an empty word between them.</summary>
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
