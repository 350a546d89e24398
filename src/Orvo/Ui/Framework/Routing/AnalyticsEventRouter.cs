using System.Security;
using System.Text.RegularExpressions;
using System.Web;
using Orvo.Remoting.Analytics;

namespace Orvo.UI;

/// <summary>Lets downloaded content report analytics events by opening a URL such as "button_tap?colour=red".</summary>
public sealed class AnalyticsEventRouter : RouterComponent
{
    /// <summary>The patterns of events that may be reported. If empty, all may be.</summary>
    public IReadOnlyList<string> ValidEventRegex { get; init; } = [];

    /// <summary>Reports the event, which isn't a navigation, so the current location stays the same.</summary>
    public override Promise Route(string uri, string? path) => Dispatch(uri, path ?? uri);

    public override Promise Dispatch(string uri, string file) => Promise.Resolved().Then(() =>
    {
        if (ValidEventRegex.Count > 0 && !ValidEventRegex.Any(pattern => Regex.IsMatch(file, pattern)))
            throw new SecurityException($"Event {file} does not match any validation pattern");
        var start = file.IndexOf('?');
        var name = HttpUtility.UrlDecode(start < 0 ? file : file[..start]);
        if (name.Length == 0)
            throw new FormatException($"Event {file} has no name");
        Analytics.Track(name, start < 0 ? [] : ParseParameters(file[(start + 1)..]));
    });

    /// <summary>Returns the parameters of the query. An item without "=" is a parameter with the value true.</summary>
    private static Dictionary<string, object?> ParseParameters(string query)
    {
        Dictionary<string, object?> parameters = [];
        foreach (var values in UrlQuery.ParseGroups(query))
        {
            if (values.Key is not null)
            {
                parameters[values.Key] = string.Join(',', values);
            }
            else
            {
                foreach (var flag in values.OfType<string>().Where(static flag => flag.Length > 0))
                    parameters.TryAdd(flag, true);
            }
        }

        return parameters;
    }
}
