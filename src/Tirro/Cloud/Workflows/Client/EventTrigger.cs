using System.Globalization;
using System.Text.RegularExpressions;

namespace Modules.CloudWorkflows;

/// <summary>An event that a flow on the server waits for, with optional conditions on its parameters.
/// <c>song_play{"level":2}</c> matches level 2, and <c>song_play{"level":"regex:^[23]$"}</c> also level 3.</summary>
/// <param name="Pattern">The published text, by which the server knows the trigger.</param>
/// <param name="Dimensions">The required values of the event's parameters, as texts.</param>
public sealed partial record EventTrigger(
    string EventName, string Pattern, IReadOnlyDictionary<string, string> Dimensions)
{
    private const string RegexPrefix = "regex:";
    private static readonly Regex FormatRegex = PatternFormat();

    private readonly Dictionary<string, Regex> _expressions = ParseRegex(Dimensions);

    /// <summary>Parses a pattern. Other texts become a trigger with an empty name, which never matches.</summary>
    /// <exception cref="FormatException">The braces hold no JSON that can be compared.</exception>
    /// <exception cref="ArgumentException">An expression can't be read.</exception>
    /// <exception cref="NotSupportedException">An expression can't be matched in one pass.</exception>
    public static EventTrigger FromPattern(string pattern)
    {
        var found = FormatRegex.Match(pattern);
        var dimensions = found.Groups["json"] is { Success: true } json
            ? JsonNode.Parse(json.Value) : JsonNode.Object();
        return new(
            found.Groups["event"].Value.Trim(), pattern,
            dimensions.Members.ToDictionary(static m => m.Key, static m => ToText(m.Value)));
    }

    /// <summary>Compiles the regular expressions. They are matched in one pass, so that a published one can't hold up a
    /// frame.</summary>
    public static Dictionary<string, Regex> ParseRegex(IReadOnlyDictionary<string, string> dimensions) => dimensions
        .Where(static d => d.Value.StartsWith(RegexPrefix, StringComparison.Ordinal))
        .ToDictionary(static d => d.Key, static d => new Regex(
            d.Value[RegexPrefix.Length..], RegexOptions.NonBacktracking | RegexOptions.CultureInvariant));

    /// <summary>Whether the parameters of an event of this name match.</summary>
    public bool MatchDimensions(IReadOnlyDictionary<string, object?> parameters) => Dimensions.All(dimension =>
        parameters.TryGetValue(dimension.Key, out var value)
        && Matches(dimension.Key, dimension.Value, WorkflowText.From(value)));

    /// <summary>Like <see cref="MatchDimensions"/>, but compares regular expressions as plain texts.</summary>
    public bool MatchDimensionsAsStrings(IReadOnlyDictionary<string, string> parameters) => Dimensions.All(dimension =>
        parameters.TryGetValue(dimension.Key, out var value) && value == dimension.Value);

    private static string ToText(JsonNode value) => value.Kind switch
    {
        JsonKind.Text => value.AsText,
        JsonKind.Boolean => WorkflowText.From(value.AsBool),
        JsonKind.Number => long.TryParse(value.AsText, CultureInfo.InvariantCulture, out var whole)
            ? WorkflowText.From(whole)
            : WorkflowText.From(value.AsDouble),
        JsonKind.Null => throw new FormatException("A condition is null, which no event's parameter can be."),
        _ => value.ToJson(),
    };

    private bool Matches(string name, string required, string? value) =>
        _expressions.TryGetValue(name, out var expression) ? expression.IsMatch(value ?? "") : value == required;

    [GeneratedRegex(@"^(?<event>[^{}]+)(?<json>\{.*\})?$")]
    private static partial Regex PatternFormat();
}
