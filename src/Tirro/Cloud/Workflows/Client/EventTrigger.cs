using System.Globalization;
using System.Text.RegularExpressions;

namespace Modules.CloudWorkflows;

/// <summary>What a flow waits for: an event, and perhaps what some of its parameters must be. `song_play{"level":2}` is
/// every second level; `song_play{"level":"regex:^[23]$"}` is the third as well.</summary>
/// <param name="Pattern">As the server has published it, which knows the trigger by it.</param>
/// <param name="Dimensions">Parameters that the event must have, as texts.</param>
public sealed partial record EventTrigger(
    string EventName, string Pattern, IReadOnlyDictionary<string, string> Dimensions)
{
    private const string Expression = "regex:";
    private static readonly Regex FormatRegex = Format();

    private readonly Dictionary<string, Regex> _expressions = ParseRegex(Dimensions);

    /// <summary>A text that is no pattern gives a trigger without a name, which nothing sets off.</summary>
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

    /// <summary>Published expressions run between two frames. Matched in one pass they take no longer than the text is
    /// long.</summary>
    public static Dictionary<string, Regex> ParseRegex(IReadOnlyDictionary<string, string> dimensions) => dimensions
        .Where(static d => d.Value.StartsWith(Expression, StringComparison.Ordinal))
        .ToDictionary(static d => d.Key, static d => new Regex(
            d.Value[Expression.Length..], RegexOptions.NonBacktracking | RegexOptions.CultureInvariant));

    /// <summary>For an event of this name.</summary>
    public bool MatchDimensions(IReadOnlyDictionary<string, object?> parameters) => Dimensions.All(dimension =>
        parameters.TryGetValue(dimension.Key, out var value)
        && Matches(dimension.Key, dimension.Value, WorkflowText.Of(value)));

    /// <summary>Expressions are texts like any other here.</summary>
    public bool MatchDimensionsAsStrings(IReadOnlyDictionary<string, string> parameters) => Dimensions.All(dimension =>
        parameters.TryGetValue(dimension.Key, out var value) && value == dimension.Value);

    private static string ToText(JsonNode value) => value.Kind switch
    {
        JsonKind.Text => value.AsText,
        JsonKind.Boolean => WorkflowText.Of(value.AsBool),
        JsonKind.Number => long.TryParse(value.AsText, CultureInfo.InvariantCulture, out var whole)
            ? WorkflowText.Of(whole)
            : WorkflowText.Of(value.AsDouble),
        JsonKind.Null => throw new FormatException("No event has a parameter that is null."),
        _ => value.ToJson(),
    };

    private bool Matches(string name, string required, string? value) =>
        _expressions.TryGetValue(name, out var expression) ? expression.IsMatch(value ?? "") : value == required;

    [GeneratedRegex(@"^(?<event>[^{}]+)(?<json>\{.*\})?$")]
    private static partial Regex Format();
}
