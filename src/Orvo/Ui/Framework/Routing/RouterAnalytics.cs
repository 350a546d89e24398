using Modules.Deeplinks;
using Orvo.Remoting.Analytics;

namespace Orvo.UI;

/// <summary>Reports where the learner goes, and how long each level of the way was open.</summary>
public sealed class RouterAnalytics : BasicBehaviour
{
    private readonly Dictionary<string, NavigationTimingData> _navTiming = [];
    private IReadOnlyList<string> _currentUrlHierarchy = [];

    public bool SendViewAnalytics { get; init; }

    public EventCategory EventCategory { get; init; } = EventCategory.TirroPage;

    private static DateTime Now => Stage.Running.Clock.UtcNow.UtcDateTime;

    /// <summary>For the router's event of an opened address, so the history has it by now.</summary>
    public void OnNavigateToUrl(string url)
    {
        var previous = RouterSingleton.Bookmark.FirstOrDefault(entry => entry != url) ?? "";
        url = Deeplinks.WithoutCode(url);
        if (SendViewAnalytics)
            Analytics.View(url);
        var details = Details(url);
        Analytics.Track(Fill(new SelectEvent
        {
            ActivitySubtype = PathOf(url), ActivityDetails = details, Url = url,
            PreviousUrl = previous.Length > 0 ? Deeplinks.WithoutCode(previous) : null,
        }, Now));
        var levels = Levels(url);
        Leave(_currentUrlHierarchy.Except(levels), Now);
        Enter(levels.Except(_currentUrlHierarchy), details, Now);
        _currentUrlHierarchy = levels;
    }

    /// <summary>Time in the background counts for nothing.</summary>
    protected override void OnEnterBackground()
    {
        foreach (var timing in _navTiming.Values)
            timing.AccumulateTime(Now);
    }

    protected override void OnEnterForeground()
    {
        foreach (var timing in _navTiming.Values)
            timing.ResumeFromNow(Now);
    }

    private void Leave(IEnumerable<string> levels, DateTime now)
    {
        foreach (var level in levels)
        {
            if (!_navTiming.Remove(level, out var timing))
                continue;
            timing.AccumulateTime(now);
            var seconds = (float)timing.AccumulatedTime.TotalSeconds;
            Analytics.Track(Fill(new ExitEvent { ActivitySubtype = level, ActivityDuration = seconds }, now));
        }
    }

    private void Enter(IEnumerable<string> levels, string? details, DateTime now)
    {
        string[] entered = [.. levels];
        foreach (var level in entered)
        {
            if (_navTiming.TryAdd(level, new(now)))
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

    private static string PathOf(string url) => url.Split('?')[0].ToLowerInvariant();

    /// <summary>"play/list/" is "play" and "play/list". An address of another program is one level.</summary>
    private static string[] Levels(string url)
    {
        var place = PathOf(url);
        var scheme = place.IndexOf("://", StringComparison.Ordinal);
        if (scheme > 0 && place.AsSpan(0, scheme).IndexOfAnyExceptInRange('a', 'z') < 0)
            return [place];
        var segments = place.TrimEnd('/').Split('/');
        return [.. segments.Select((_, last) => string.Join('/', segments[..(last + 1)]))];
    }

    private static string? Details(string url)
    {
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
