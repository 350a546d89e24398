using System.Text.RegularExpressions;
using System.Web;

namespace Orvo.Workflow;

/// <summary>An event that leads to an address: "song_completed", or "song_completed[difficulty=easy]" for some of them
/// only.</summary>
public sealed partial record MachineTrigger
{
    public MachineTrigger(string pattern, string address)
    {
        (Pattern, Address) = (pattern, address);
        if (Grammar().Match(pattern) is not { Success: true } found)
            return;
        EventName = found.Groups[1].Value;
        (Dimension, Expected) = (found.Groups[2].Value, HttpUtility.UrlDecode(found.Groups[3].Value));
    }

    public string Pattern { get; }

    /// <summary>The first step of a workflow, or the fiber that waits.</summary>
    public string Address { get; }

    /// <summary>Empty for a pattern that can't be read, which never happens.</summary>
    public string EventName { get; } = "";

    /// <summary>The parameter that the event must have; empty where any event will do.</summary>
    public string Dimension { get; } = "";

    public string Expected { get; } = "";

    public bool MatchDimensions(IReadOnlyDictionary<string, object?> parameters) => Dimension.Length == 0 ||
        parameters.TryGetValue(Dimension, out var value) && value is not null && State.ToText(value) == Expected;

    [GeneratedRegex(@"^([^[]+)(?:\[,?([^=]+)=([^=&]+)\])?\z")]
    private static partial Regex Grammar();
}
