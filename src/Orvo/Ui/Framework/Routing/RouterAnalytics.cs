/*
 * Turns opened URLs into analytics events by comparing the levels of the new URL with those of the
 * one before. OnNavigateToUrl sends a select event, then exits for levels that are gone and enters
 * for new ones. Levels that both share keep their running timers: from "play/list" to "play/quiz",
 * only "play/list" exits and only "play/quiz" enters. The background and foreground callbacks
 * pause and resume the same timers.
 */
using Modules.Deeplinks;
using Orvo.Remoting.Analytics;

namespace Orvo.UI;

/// <summary>Reports each navigation, and how long each level of the URL was open: "play/list" has the levels "play" and
/// "play/list".</summary>
public sealed class RouterAnalytics : BasicBehaviour
{
    /// <summary>
    /// Keyed by lower-case path without query; an entry lasts from its enter event to its exit
    /// event.
    /// </summary>
    private readonly Dictionary<string, NavigationTimingData> _timingsByLevel = [];
    private IReadOnlyList<string> _currentUrlHierarchy = [];

    /// <summary>
    /// Controls only Analytics.View; the select, enter and exit events are sent regardless.
    /// </summary>
    public bool SendViewAnalytics { get; init; }

    public EventCategory EventCategory { get; init; } = EventCategory.TirroPage;

    /// <summary>Returns whether the page of a URL is an activity, on which the learner plays or practises.</summary>
    public Func<string, bool>? IsActivity { get; init; }

    private static DateTime Now => Stage.Running.Clock.UtcNow.UtcDateTime;

    /// <summary>Called when the router has opened a URL, which is in the history by then.</summary>
    public void OnNavigateToUrl(string url)
    {
        // Must precede the redaction, because the history holds unredacted URLs and a redacted one
        // might not equal its own entry.
        var previous = RouterSingleton.Bookmark.FirstOrDefault(entry => entry != url) ?? "";
        url = Deeplinks.RedactSecrets(url);
        if (SendViewAnalytics)
            Analytics.View(url);
        var details = GetParameters(url);
        Analytics.Track(Fill(new SelectEvent
        {
            ActivitySubtype = GetPath(url), ActivityDetails = details, Url = url,
            PreviousUrl = previous.Length > 0 ? Deeplinks.RedactSecrets(previous) : null,
            IsActivity = IsActivity is null ? null : IsActivity(url) ? "true" : "false",
        }, Now));
        var levels = SplitIntoLevels(url);
        ReportExits(_currentUrlHierarchy.Except(levels), Now);
        ReportEntries(levels.Except(_currentUrlHierarchy), details, Now);
        // Assigned last, since the exits and entries, and the PreviousUrl of enter events, are
        // worked out from the old levels.
        _currentUrlHierarchy = levels;
    }

    /// <summary>Stops measuring while the app is in the background.</summary>
    protected override void OnEnterBackground()
    {
        foreach (var timing in _timingsByLevel.Values)
            timing.AccumulateTime(Now);
    }

    protected override void OnEnterForeground()
    {
        // Moves the start without adding time: open at 0 s, background at 20 s, back at 100 s and
        // left at 110 s gives 30 s.
        foreach (var timing in _timingsByLevel.Values)
            timing.ResumeFromNow(Now);
    }

    private void ReportExits(IEnumerable<string> levels, DateTime now)
    {
        foreach (var level in levels)
        {
            if (!_timingsByLevel.Remove(level, out var timing))
                continue;
            timing.AccumulateTime(now);
            var seconds = (float)timing.AccumulatedTime.TotalSeconds;
            Analytics.Track(Fill(new ExitEvent { ActivitySubtype = level, ActivityDuration = seconds }, now));
        }
    }

    private void ReportEntries(IEnumerable<string> levels, string? details, DateTime now)
    {
        // Copied to an array so that its last item, the innermost new level, can serve as Url for
        // each event.
        string[] entered = [.. levels];
        foreach (var level in entered)
        {
            if (_timingsByLevel.TryAdd(level, new(now)))
            {
                Analytics.Track(Fill(new EnterEvent
                {
                    ActivitySubtype = level, ActivityDetails = details, Url = entered[^1],
                    PreviousUrl = _currentUrlHierarchy.FirstOrDefault(),
                }, now));
            }
        }
    }

    private ActivityEvent Fill(ActivityEvent report, DateTime now)
    {
        report.ActivityType = ActivityType.Page;
        report.ActivityTimestamp = now;
        report.EventCategory = EventCategory;
        return report;
    }

    private static string GetPath(string url) => url.Split('?')[0].ToLowerInvariant();

    /// <summary>Returns the levels of a URL, from the outermost. An external URL is one level.</summary>
    private static string[] SplitIntoLevels(string url)
    {
        var path = GetPath(url);
        var scheme = path.IndexOf("://", StringComparison.Ordinal);
        if (scheme > 0 && path.AsSpan(0, scheme).IndexOfAnyExceptInRange('a', 'z') < 0)
            return [path];
        // Without the trim, "play/list/" would gain a third level, "play/list/", besides "play"
        // and "play/list".
        var segments = path.TrimEnd('/').Split('/');
        return [.. segments.Select((_, last) => string.Join('/', segments[..(last + 1)]))];
    }

    private static string? GetParameters(string url)
    {
        // Groups repeated names, so "a=1&a=2&b=3" gives an array for a and a single value for b.
        var byName = RouterSingleton.GetUrlParameters(url)
            .ToLookup(static pair => pair.Name, static pair => pair.Value);
        if (byName.Count == 0)
            return null;
        var details = JsonNode.Object();
        foreach (var values in byName)
            details[values.Key] = values.Count() == 1 ? values.First() : values.ToJsonArray();
        return details.ToJson();
    }
}
