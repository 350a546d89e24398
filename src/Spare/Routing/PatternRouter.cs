using System.Text.RegularExpressions;

namespace Spare;

/// <summary>Matches what other routers have left of a URL against patterns, and raises the event of the first pattern
/// that matches all of it.</summary>
public sealed class PatternRouter : RouterComponent
{
    /// <summary>The patterns, in the order in which they are tried.</summary>
    public IReadOnlyList<RouterPattern> Patterns { get; init; } = [];

    /// <summary>Whether all matching patterns are used, not only the first.</summary>
    public bool DispatchMultiple { get; init; }

    public override string Canonicalize(string uri) => uri;

    public override Promise Route(string uri, string? path)
    {
        var rest = path ?? uri;
        var hasMatched = false;
        foreach (var pattern in Patterns)
        {
            var match = Regex.Match(rest, pattern.UrlPattern);
            if (!match.Success || match.Length != rest.Length)
                continue;
            hasMatched = true;
            DidRouteTo();
            OnWillDispatch();
            object?[] parts = [.. match.Groups.Values.Select(static group => group.Value)];
            pattern.Dispatch.Raise(Url.Parse(string.Format(pattern.UrlFormat, parts)));
            if (!DispatchMultiple)
                break;
        }

        return hasMatched
            ? Promise.Resolved()
            : Promise.Rejected(new FileNotFoundException($"{Object.Name} cannot match {rest}"));
    }
}
