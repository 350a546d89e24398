using System.Globalization;

namespace Orvo.Core;

/// A JSON value. Reading is lenient: what is missing reads as "", 0, false or an empty node, and numbers, booleans and
/// texts convert into one another. Nodes are equal only when they are the same, and one may stand in several documents.
/// Any number of threads may read a node that nobody changes.
public sealed partial class JsonNode
{
    public static readonly JsonNode Missing = new(JsonKind.Missing, "");

    /// The text of a scalar; a number keeps the text that it was written with.
    private readonly string _text;

    private JsonNode(JsonKind kind, string text) => (Kind, _text) = (kind, text);

    public JsonKind Kind { get; }

    public bool Exists => Kind != JsonKind.Missing;

    public bool IsNull => Kind == JsonKind.Null;

    public string AsText => _text;

    public bool AsBool => Kind switch
    {
        JsonKind.Boolean or JsonKind.Text => _text.Equals("true", StringComparison.OrdinalIgnoreCase),
        JsonKind.Number => AsDouble != 0,
        _ => false,
    };

    public int AsInt => (int)Math.Clamp(AsLong, int.MinValue, int.MaxValue);

    /// Exact for 64-bit whole numbers; others lose their fraction.
    public long AsLong =>
        Kind == JsonKind.Boolean ? (AsBool ? 1 : 0)
        : long.TryParse(_text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var whole) ? whole
        : (long)AsDouble;

    public float AsFloat => (float)AsDouble;

    public double AsDouble =>
        Kind == JsonKind.Boolean ? (AsBool ? 1 : 0)
        : double.TryParse(_text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number
        : 0;

    public static JsonNode Null() => new(JsonKind.Null, "");

    public static JsonNode Array(params IEnumerable<JsonNode> items)
    {
        JsonNode array = new(JsonKind.Array, "");
        foreach (var item in items)
            array.Add(item);
        return array;
    }

    public static JsonNode Object() => new(JsonKind.Object, "");

    /// A number by the text that it shall keep.
    internal static JsonNode Number(string text) => new(JsonKind.Number, text);

    public static implicit operator JsonNode(string? text) => text is null ? Null() : new(JsonKind.Text, text);

    public static implicit operator JsonNode(bool value) => new(JsonKind.Boolean, value ? "true" : "false");

    public static implicit operator JsonNode(int value) => (long)value;

    public static implicit operator JsonNode(long value) => Number(value.ToString(CultureInfo.InvariantCulture));

    public static implicit operator JsonNode(float value) => Finite(value, value.ToString(CultureInfo.InvariantCulture));

    /// A whole value keeps a fraction, so that it comes back as a double.
    public static implicit operator JsonNode(double value)
    {
        var text = value.ToString("R", CultureInfo.InvariantCulture);
        return Finite(value, text.AsSpan().IndexOfAny('.', 'E') < 0 ? text + ".0" : text);
    }

    /// The node as compact JSON.
    public override string ToString() => ToJson();

    /// JSON has no word for what is not a number.
    private static JsonNode Finite(double value, string text) => double.IsFinite(value) ? Number(text) : Null();
}
