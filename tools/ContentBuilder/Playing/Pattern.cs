/*
 * Reads strumming patterns from a JSON array into records that are found by their id. ReadAll
 * passes each entry through the small readers below it, and these throw a FormatException naming
 * the member that is missing or null.
 */
using System.Text.Json.Nodes;
using ContentBuilder.Strings;

namespace ContentBuilder.Playing;

/// <summary>How the hand moves in the songs that name this pattern: the same document as the learner's.</summary>
internal sealed record Pattern(double Beats, (StrokeKind Kind, double Strength)?[] Strokes)
{
    /// <summary>
    /// A document that is just null gives an empty dictionary, but an id that occurs twice throws.
    /// </summary>
    public static Dictionary<string, Pattern> ReadAll(string json) => JsonNode.Parse(json)?.AsArray().ToDictionary(
        static pattern => Text(pattern, "id"),
        static pattern => new Pattern(
            Number(pattern, "beats"), [.. Member(pattern, "strokes").AsArray().Select(ReadStroke)])) ?? [];

    /// <summary>
    /// Other types become null instead of being dropped, so later strokes keep their places.
    /// </summary>
    private static (StrokeKind, double)? ReadStroke(JsonNode? stroke) => Text(stroke, "type") switch
    {
        "down" => (StrokeKind.Down, Number(stroke, "dynamics")),
        "up" => (StrokeKind.Up, Number(stroke, "dynamics")),
        "muted" => (StrokeKind.Muted, Number(stroke, "dynamics")),
        _ => null,
    };

    private static JsonNode Member(JsonNode? node, string name) =>
        node?[name] ?? throw new FormatException($"'{name}' is missing.");

    private static string Text(JsonNode? node, string name) => Member(node, name).GetValue<string>();

    private static double Number(JsonNode? node, string name) => Member(node, name).GetValue<double>();
}
