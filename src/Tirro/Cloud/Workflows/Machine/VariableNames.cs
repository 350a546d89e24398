using System.Globalization;
using System.Text.RegularExpressions;

namespace Orvo.Workflow;

/// <summary>Resolves the names of variables, and encodes them as names of nodes.</summary>
internal static partial class VariableNames
{
    /// <summary>Resolves a subscript: "count[%song]" becomes "count§12" if "song" is "12" in this run of the
    /// workflow.</summary>
    public static string Dereference(IExecutionEngine engine, string name)
    {
        var open = name.EndsWith(']') ? name.IndexOf('[') : -1;
        return open < 0
            ? name
            : $"{name[..open]}§{PercentEncode(engine.InterpolateString($"${{{name[(open + 1)..^1]}}}"))}";
    }

    /// <summary>Replaces ${name} and ${name:default} by the variables' values.</summary>
    public static string Interpolate(IExecutionEngine engine, string? template) =>
        template is null || !template.Contains("${", StringComparison.Ordinal)
            ? template ?? ""
            : VariableReference().Replace(template, found =>
                engine.GetVariable(found.Groups[1].Value) is { Length: > 0 } value
                    ? value
                    : found.Groups[2].Success ? found.Groups[2].Value[1..] : "");

    public static string PercentEncode(string text) => KeyEscapePattern().Replace(text, Encode);

    /// <summary>Converts a variable's name to the name of a node, which can't contain every character.</summary>
    public static string ToKey(string name) => name.Length == 0
        ? throw new InvalidOperationException("A variable has no name.")
        : UnstorableCharacters().Replace(name, Encode);

    private static string Encode(Match found) => string.Concat(
        found.Value.Select(static c => "%" + ((int)c).ToString("x", CultureInfo.InvariantCulture)));

    [GeneratedRegex(@"\${([^:}]*)(:[^}]*)?}")]
    private static partial Regex VariableReference();

    [GeneratedRegex("[^a-zA-Z0-9_-]")]
    private static partial Regex KeyEscapePattern();

    [GeneratedRegex(@"[.#$/\[\]\p{Cc}]")]
    private static partial Regex UnstorableCharacters();
}
