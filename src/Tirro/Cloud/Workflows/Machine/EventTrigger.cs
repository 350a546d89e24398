using System.Collections.ObjectModel;
using System.Text.RegularExpressions;
using System.Web;

namespace Orvo.Workflow;

/// <summary>An event that leads to an address: "song_completed", or "song_completed[difficulty=easy]" for some of them
/// only.</summary>
public sealed partial record EventTrigger
{
    public EventTrigger(string pattern, string address)
    {
        Pattern = pattern;
        Address = address;
        if (Grammar().Match(pattern) is not { Success: true } found)
            return;
        EventName = found.Groups[1].Value;
        if (found.Groups[2].Success)
        {
            Dimensions = new Dictionary<string, string>
            {
                [found.Groups[2].Value] = HttpUtility.UrlDecode(found.Groups[3].Value),
            };
        }
    }

    public string Pattern { get; }

    /// <summary>The first step of a workflow, or the fiber that waits.</summary>
    public string Address { get; }

    /// <summary>Empty for a pattern that can't be read, which never happens.</summary>
    public string EventName { get; } = "";

    /// <summary>Parameters that the event must have, with their values; none where any event will do.</summary>
    public IReadOnlyDictionary<string, string> Dimensions { get; } = ReadOnlyDictionary<string, string>.Empty;

    public bool MatchDimensions(IReadOnlyDictionary<string, object?> parameters) => Dimensions.All(dimension =>
        parameters.TryGetValue(dimension.Key, out var value) && value is not null &&
        State.ToText(value) == dimension.Value);

    /// <summary>The pattern says all the rest.</summary>
    public bool Equals(EventTrigger? other) => other?.Pattern == Pattern && other.Address == Address;

    public override int GetHashCode() => Pattern.GetHashCode();

    [GeneratedRegex(@"^([^[]+)(?:\[,?([^=]+)=([^=&]+)\])?\z")]
    private static partial Regex Grammar();
}
