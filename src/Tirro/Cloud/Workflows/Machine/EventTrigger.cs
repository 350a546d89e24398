using System.Collections.ObjectModel;
using System.Text.RegularExpressions;
using System.Web;

namespace Orvo.Workflow;

/// <summary>An event that starts or continues a workflow on this device: "song_completed", or
/// "song_completed[difficulty=easy]" for only some of them.</summary>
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

    /// <summary>The address of a workflow's first step, or the id of a waiting fiber.</summary>
    public string Address { get; }

    /// <summary>Empty if the pattern can't be read. Such a trigger never matches.</summary>
    public string EventName { get; } = "";

    /// <summary>The required values of the event's parameters.</summary>
    public IReadOnlyDictionary<string, string> Dimensions { get; } = ReadOnlyDictionary<string, string>.Empty;

    public bool MatchDimensions(IReadOnlyDictionary<string, object?> parameters) => Dimensions.All(dimension =>
        parameters.TryGetValue(dimension.Key, out var value) && value is not null &&
        State.ToText(value) == dimension.Value);

    /// <summary>Compares pattern and address, from which all else follows.</summary>
    public bool Equals(EventTrigger? other) => other?.Pattern == Pattern && other.Address == Address;

    public override int GetHashCode() => Pattern.GetHashCode();

    [GeneratedRegex(@"^([^[]+)(?:\[,?([^=]+)=([^=&]+)\])?\z")]
    private static partial Regex Grammar();
}
