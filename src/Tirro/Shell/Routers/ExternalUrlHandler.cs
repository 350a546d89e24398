/*
 * Opens a URL through the host and tracks an enter event, then holds the URL and start time until
 * the next return to the foreground, which tracks the matching exit event.
 */
using Orvo.Remoting.Analytics;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Opens web pages outside the application, and reports how long the learner was away.</summary>
public sealed class ExternalUrlHandler : BasicBehaviour
{
    private DateTime _enterTime;
    private string _savedUrl = "";

    public void OpenUrl(string url)
    {
        if (!Stage.Running.Host.OpenUrl(url))
        {
            ErrorToasts.ShowUnavailablePage();
            return;
        }

        // Reached only if the host opened the URL, so a failed attempt starts no visit.
        _enterTime = Stage.Running.Clock.LocalNow.DateTime;
        _savedUrl = url;
        Analytics.Track(FillCommonFields(new EnterEvent(), url, _enterTime));
    }

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        // An empty URL means that no visit is pending.
        if (!Exists || _savedUrl.Length == 0)
            return;
        var now = Stage.Running.Clock.LocalNow.DateTime;
        // Leaving at 10:00:00 and returning at 10:01:30 gives 90.
        ExitEvent report = new() { ActivityDuration = (float)(now - _enterTime).TotalSeconds };
        Analytics.Track(FillCommonFields(report, _savedUrl, now));
        // Otherwise each later return would report another exit.
        _savedUrl = "";
    }

    private static ActivityEvent FillCommonFields(ActivityEvent report, string url, DateTime now)
    {
        report.ActivityType = ActivityType.Page;
        report.ActivitySubtype = url;
        report.EventCategory = EventCategory.TirroPage;
        report.ActivityTimestamp = now;
        return report;
    }
}
