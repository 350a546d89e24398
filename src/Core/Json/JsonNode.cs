using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Orvo.Core;

/// <summary>A JSON value. Reading is lenient: missing values read as "", 0, false or an empty node, and numbers,
/// booleans and texts are converted into one another. Nodes are compared by reference, and one can be part of several
/// documents. Several threads can read a node as long as none changes it.</summary>
public sealed partial class JsonNode
{
    /// <summary>The maximum depth for reading and writing, since a stack overflow would end the process.</summary>
    public const int MaxDepth = 256;

    public static readonly JsonNode Missing = new(JsonKind.Missing, "");

    /// <summary>The text of a scalar. Numbers keep their original text.</summary>
    private readonly string _text;

    private JsonNode(JsonKind kind, string text)
    {
        Kind = kind;
        _text = text;
    }

    public JsonKind Kind { get; }

    public bool Exists => Kind != JsonKind.Missing;

    public bool IsNull => Kind == JsonKind.Null;

    /// <summary>The text of a scalar, or an empty one for other nodes.</summary>
    public string AsText => _text;

    /// <summary>The value as a boolean. Texts are true unless they are empty or "false".</summary>
    public bool AsBool =>
        Kind == JsonKind.Number ? AsDouble != 0
        : _text.Length > 0 && !_text.Equals("false", StringComparison.OrdinalIgnoreCase);

    public int AsInt => (int)Math.Clamp(AsLong, int.MinValue, int.MaxValue);

    /// <summary>The value as a whole number, exact for 64 bits. Fractions are dropped.</summary>
    public long AsLong =>
        Kind == JsonKind.Boolean ? (AsBool ? 1 : 0)
        : TryParse(_text, out long whole) ? whole
        : (long)AsDouble;

    public float AsFloat => (float)AsDouble;

    public double AsDouble =>
        Kind == JsonKind.Boolean ? (AsBool ? 1 : 0)
        : TryParse(_text, out double number) ? number
        : 0;

    public static JsonNode Null() => new(JsonKind.Null, "");

    public static JsonNode Array(params IEnumerable<JsonNode> items) =>
        new(JsonKind.Array, "") { _items = [.. items] };

    public static JsonNode Object(params IEnumerable<(string Key, JsonNode Value)> members)
    {
        JsonNode json = new(JsonKind.Object, "");
        foreach (var (key, value) in members)
            json[key] = value;
        return json;
    }

    /// <summary>Parses a document. Of several members with the same name the last one counts.</summary>
    /// <exception cref="FormatException">The text is not JSON; the message tells where.</exception>
    public static JsonNode Parse(string json) => Parse(Encoding.UTF8.GetBytes(json));

    public static JsonNode Parse(ReadOnlySpan<byte> utf8) => JsonText.Parse(utf8);

    /// <summary>Makes a number that keeps its text. Forms that JSON doesn't allow, such as "+1", "01" or ".5", are
    /// corrected.</summary>
    public static bool TryCreateNumber(string text, out JsonNode number)
    {
        var isNumber = TryParse(text, out double value);
        number = !isNumber ? Missing
            : ValidNumber().IsMatch(text) ? Number(text)
            : TryParse(text, out long whole) ? (JsonNode)whole
            : value;
        return isNumber;
    }

    public static implicit operator JsonNode(string? text) => text is null ? Null() : new(JsonKind.Text, text);

    public static implicit operator JsonNode(bool value) => new(JsonKind.Boolean, value ? "true" : "false");

    public static implicit operator JsonNode(int value) => (long)value;

    public static implicit operator JsonNode(long value) => Number(value.ToString(CultureInfo.InvariantCulture));

    public static implicit operator JsonNode(float value) =>
        Fractional(value, value.ToString(CultureInfo.InvariantCulture));

    public static implicit operator JsonNode(double value) =>
        Fractional(value, value.ToString(CultureInfo.InvariantCulture));

    public string ToJson(bool indented = false) => JsonText.Write(this, indented);

    /// <summary>Returns the node as compact JSON.</summary>
    public override string ToString() => ToJson();

    /// <summary>Makes a number from a valid JSON number.</summary>
    internal static JsonNode Number(string text) => new(JsonKind.Number, text);

    /// <summary>Makes a number from a fractional type. Whole values get a fraction, so that they are read as a double
    /// again. JSON has no form for NaN and infinity.</summary>
    private static JsonNode Fractional(double value, string text) =>
        !double.IsFinite(value) ? Null() : Number(text.AsSpan().IndexOfAny('.', 'E') < 0 ? text + ".0" : text);

    private static bool TryParse(string text, out long number) =>
        long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out number);

    private static bool TryParse(string text, out double number) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && double.IsFinite(number);

    [GeneratedRegex(@"^-?(0|[1-9][0-9]*)(\.[0-9]+)?([eE][+-]?[0-9]+)?\z")]
    private static partial Regex ValidNumber();
}
