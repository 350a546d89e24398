/*
 * Gives typed access to a node's fields for the macros built from it. Scalars pass through text:
 * Text turns a value into a string, and Parse hands that string to the parser of the wanted type,
 * so that 5 and "5" read alike. A missing field or a null value yields the default. Map and List
 * skip the text step and check the kind of the value through Require.
 */
using System.Globalization;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow;

/// <summary>The fields of a node in a graph. Reading one throws a <see cref="FormatException"/> if its value is of
/// another kind.</summary>
public sealed class NodeFields(JsonNode node)
{
    public bool Has(string name) => node.Has(name);

    public string? Text(string name) => Has(name) ? TextOf(node[name], name) : null;

    public string Text(string name, string defaultValue) => Text(name) ?? defaultValue;

    /// <summary>
    /// The text must be a whole number without separators: "12" gives 12, but "1.5" throws instead
    /// of being rounded.
    /// </summary>
    public int Int(string name, int defaultValue) => Parse(name, defaultValue, static text =>
        int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture));

    public double Double(string name, double defaultValue) => Parse(name, defaultValue, static text =>
        double.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture));

    public bool Bool(string name) => Parse(name, false, bool.Parse);

    /// <summary>
    /// Names are matched with their case. Nop stands for an absent field only, since an unknown
    /// name throws.
    /// </summary>
    public Opcode Operation(string name) => Parse(name, Opcode.Nop, static text =>
        Enum.TryParse(text, out Opcode operation)
            ? operation
            : throw new FormatException($"\"{text}\" is no operation."));

    /// <summary>The entries of a map, in the graph's order, or null if there is no such field.</summary>
    public IReadOnlyList<KeyValuePair<string, JsonNode>>? Map(string name) =>
        !Has(name) ? null : Require(name, JsonKind.Object).Members;

    /// <summary>
    /// An error names the entry's key, not the map. Null entries stay in the result as null.
    /// </summary>
    public IReadOnlyDictionary<string, string?>? Texts(string name) =>
        Map(name)?.ToDictionary(static m => m.Key, m => TextOf(m.Value, m.Key));

    public IReadOnlyList<JsonNode>? List(string name) =>
        !Has(name) ? null : [.. Require(name, JsonKind.Array).Items];

    private static string? TextOf(JsonNode value, string name) => value.Kind switch
    {
        JsonKind.Null => null,
        JsonKind.Boolean => value.AsBool ? bool.TrueString : bool.FalseString,
        JsonKind.Text or JsonKind.Number => value.AsText,
        _ => throw new FormatException($"\"{name}\" is no text."),
    };

    /// <summary>
    /// A failing parser isn't caught here, so malformed text never turns into the default.
    /// </summary>
    private T Parse<T>(string name, T defaultValue, Func<string, T> parse) =>
        Text(name) is { } text ? parse(text) : defaultValue;

    private JsonNode Require(string name, JsonKind kind) => node[name] is var value && value.Kind == kind
        ? value
        : throw new FormatException($"\"{name}\" is {value.Kind}, not {kind}.");
}
