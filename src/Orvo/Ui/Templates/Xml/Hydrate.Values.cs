/*
 * Turns the texts and elements of a template into values of the type that is wanted. The private
 * Deserialize chooses the way: elements go to DeserializeElement, URLs for objects, components and
 * pictures to Asset, other texts for these types to Reference, and the rest to Plain, which needs
 * no template. A reference can name an object that is built later, so Reference throws
 * RetryAsynchronously with the promise _hierarchyComplete while that is pending, and looks into
 * _hierarchy only afterwards.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml;

namespace Orvo.Templating;

/// What a text means depends on the type that is wanted.
public sealed partial class Hydrate
{
    /// As a text stands in a template, without a template.
    public static T Deserialize<T>(string text) => (T)Plain(typeof(T), text);

    private object? Deserialize(Type type, object value, string path)
    {
        // An int? is read as an int, so an empty text for it throws and doesn't give null.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (value is XmlElement element)
            return DeserializeElement(type, element, path);
        var text = (string)value;
        var isPart = type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type);
        if (isPart || type == typeof(Sprite) || type == typeof(Texture))
            return IsUrlString(text) ? Asset(type, text) : Reference(type, text, path);
        return Plain(type, text);
    }

    private static object Plain(Type type, string text)
    {
        var invariant = CultureInfo.InvariantCulture;
        if (type == typeof(string))
            return text;
        if (type.IsEnum)
            return Enum.Parse(type, text);
        // Case counts: "false" and "0" are true.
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

    /// Components come in the order of their names, so that four begin with w.
    private static object Numbers(Type type, string text)
    {
        // Numbers beyond those that the type needs are ignored; too few throw an
        // IndexOutOfRangeException.
        var n = Array.ConvertAll(Words(text), ParseFloat);
        if (type == typeof(Vector2))
            return new Vector2(n[0], n[1]);
        if (type == typeof(Vector3))
            return new Vector3(n[0], n[1], n[2]);
        // The text "4 1 2 3" has w first and becomes x 1, y 2, z 3, w 4.
        if (type == typeof(Vector4))
            return new Vector4(n[1], n[2], n[3], n[0]);
        if (type == typeof(Quaternion))
            return new Quaternion(n[1], n[2], n[3], n[0]);
        if (type == typeof(Padding))
            return new Padding(n[0], n[1], n[2], n[3]);
        // The text holds two corners, but Region takes a corner and a size: "10 20 110 70" becomes
        // 10, 20, 100, 50.
        if (type == typeof(Region))
            return new Region(n[0], n[1], n[2] - n[0], n[3] - n[1]);
        throw new NotSupportedException($"{type.Name} is not read from a text.");
    }

    /// Between any white space; two blanks in a row have an empty word between them.
    private static string[] Words(string text) => text.Split(default(char[]));

    private static Colour ReadColour(string text)
    {
        // A bad colour costs only a warning and turns white, whereas a bad int or enum name
        // throws.
        if (Colour.TryParse(text, out var colour))
            return colour;
        Log.Warning($"Could not parse {text} as Color hex string");
        return Colour.White;
    }

    private object Reference(Type type, string text, string path)
    {
        if (_hierarchyComplete.IsPending)
            throw new RetryAsynchronously(_hierarchyComplete);
        return Resolve(type, text, path);
    }

    /// "Panel/Title" from the root on, "~/Icon" from the present object on, either with "[Alias]" before it.
    private object Resolve(Type type, string text, string path)
    {
        if (AliasPattern.Match(text) is { Success: true } match)
        {
            var alias = match.Groups[1].Value;
            // The alias replaces the type that the caller wanted.
            type = ShortNameToComponentType(alias) ?? throw new KeyNotFoundException(alias);
            text = match.Groups[2].Value;
        }

        var root = _rootObject?.Name ?? "";
        // With a root named "Main", "Panel/Title" becomes "Main/Panel/Title", and an empty text
        // the root itself. In the object "Main/Panel", "~/Icon" becomes "Main/Panel/Icon", and "~"
        // alone that object.
        var full = text.StartsWith('~') ? path + text[1..] : text.Length == 0 ? root : $"{root}/{text}";
        if (!_hierarchy.TryGetValue(full, out var found))
            throw new KeyNotFoundException($"Could not resolve reference '{full}' in template.");
        if (type == typeof(SceneObject))
            return found;
        // Derived types match too, and the first match in the order of Components wins.
        return found.Components.FirstOrDefault(type.IsInstanceOfType)
            ?? throw new KeyNotFoundException($"'{full}' has no {type.Name}.");
    }

    /// <summary>
    /// The second group can be empty, so "[Label]" alone means that component on the root.
    /// </summary>
    [GeneratedRegex(@"\[([^\]]+)\](.*)")]
    private static partial Regex AliasPattern { get; }
}
