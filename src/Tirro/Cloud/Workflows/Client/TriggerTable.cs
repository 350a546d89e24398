/*
 * Filters the published flows once, in the constructor, and groups what remains by event name, so
 * that Match only has to compare parameters for triggers of that name. Version, clock and testers
 * are checked at construction and not in Match: a flow whose launch date passes later stays
 * missing until a new table is built.
 */
using System.Globalization;
using Orvo.Workflow;

namespace Modules.CloudWorkflows;

/// <summary>The triggers of published flows that apply to this learner and this version of the application.</summary>
internal sealed class TriggerTable
{
    private readonly Dictionary<string, List<EventTrigger>> _byEvent = [];

    /// <summary>Reads a map from the patterns of events to the conditions under which their flows run. Entries that
    /// can't be read are left out.</summary>
    public TriggerTable(JsonNode published, IUserIdentity user)
    {
        foreach (var (pattern, deployment) in published.Members)
        {
            // Caught per entry, so that a malformed pattern or date costs only its own flow, and
            // the rest are still read.
            try
            {
                if (!IsActive(pattern, deployment, user))
                    continue;
                var trigger = EventTrigger.FromPattern(pattern);
                if (trigger.EventName.Length == 0)
                    throw new FormatException("The pattern names no event.");
                if (!_byEvent.TryGetValue(trigger.EventName, out var triggers))
                    _byEvent[trigger.EventName] = triggers = [];
                triggers.Add(trigger);
            }
            catch (Exception error) when (error is FormatException or ArgumentException or NotSupportedException)
            {
                LogSkipped(pattern, error);
            }
        }
    }

    /// <summary>The triggers that an event matches, in the order in which they were published.</summary>
    public IReadOnlyList<EventTrigger> Match(string name, IReadOnlyDictionary<string, object?> parameters) =>
        _byEvent.TryGetValue(name, out var triggers)
            ? [.. triggers.Where(trigger => trigger.MatchDimensions(parameters))]
            : [];

    /// <summary>
    /// The order decides: an archived flow is off even for its testers, a tester gets it regardless
    /// of version, dates and the public flag, and everyone else must pass all of these.
    /// </summary>
    private static bool IsActive(string pattern, JsonNode deployment, IUserIdentity user)
    {
        if (deployment["archived"].AsBool)
            return false;
        if (deployment["testers"].Items.Any(
            t => t.AsText.Equals(user.CommonUserId, StringComparison.OrdinalIgnoreCase)))
        {
            Log.Message("[WorkflowClient] Testing flow " + pattern);
            return true;
        }

        // Bounds are inclusive, and a missing or empty one doesn't restrict: with a minimum of
        // 1.2.0 and no maximum, 1.2.0 and 2.0.0 pass, but 1.1.9 doesn't.
        var version = Stage.Running.Host.Program.Version;
        var now = Stage.Running.Clock.UtcNow;
        return !(Text("minimum_version") is { } minimum && Deployments.CompareSemVer(version, minimum) < 0)
            && !(Text("maximum_version") is { } maximum && Deployments.CompareSemVer(version, maximum) > 0)
            && !(Text("launch_date") is { } launch && now < ParseDate(launch))
            && !(Text("expiry_date") is { } expiry && now > ParseDate(expiry))
            && deployment["public"].AsBool;

        string? Text(string name) => deployment[name].AsText is { Length: > 0 } text ? text : null;
    }

    /// <summary>
    /// A text without an offset is read as UTC, so an expiry date that gives only a day ends the
    /// flow as soon as that day has begun in UTC.
    /// </summary>
    private static DateTimeOffset ParseDate(string text) =>
        DateTimeOffset.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal);

    private static void LogSkipped(string pattern, Exception error) =>
        Log.Warning($"[WorkflowClient] The trigger {pattern} is left out: {error.Message}");
}
