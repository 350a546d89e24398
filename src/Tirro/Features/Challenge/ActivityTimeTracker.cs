using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Measures how long the learner stays with a lesson or a strumming practice. The address tells which it is,
/// so no page has to. Time counts while frames do: not while the window is hidden, and not while the computer
/// sleeps.</summary>
public sealed class ActivityTimeTracker : SingletonBehaviour<ActivityTimeTracker>
{
    private readonly Dictionary<ChallengeType, double> _sessionTimes = [];
    private ChallengeType _activity = ChallengeType.DoNotTrack;
    private double _since;
    private string _page = "";

    private static double Now => Stage.Running.Clock.Time;

    public static ChallengeType GetActivityTypeFromUrl(string url) => ActivityAddress.Of(url) switch
    {
        { IsLessonOfPath: true } => ChallengeType.SpendTimeLearning,
        { Kind: ActivityKind.Strumming } => ChallengeType.SpendTimeStrumming,
        _ => ChallengeType.DoNotTrack,
    };

    /// <summary>In seconds, of what has ended since the day began.</summary>
    public double GetTotalTimeForActivity(ChallengeType activityType) => _sessionTimes.GetValueOrDefault(activityType);

    public void ResetDailyTimes()
    {
        StopCurrentTracking();
        _sessionTimes.Clear();
    }

    /// <summary>To the page that is shown now.</summary>
    public void Follow(string url)
    {
        _page = url;
        StartTrackingActivity(GetActivityTypeFromUrl(url));
    }

    /// <summary>From one lesson to the next, the time goes on.</summary>
    public void StartTrackingActivity(ChallengeType activityType)
    {
        if (activityType == _activity)
            return;
        StopCurrentTracking();
        (_activity, _since) = (activityType, Now);
    }

    public void StopCurrentTracking()
    {
        var (activity, seconds) = (_activity, Now - _since);
        _activity = ChallengeType.DoNotTrack;
        if (activity == ChallengeType.DoNotTrack)
            return;
        _sessionTimes[activity] = GetTotalTimeForActivity(activity) + seconds;
        Log.Format("Stopped tracking {0}, session duration: {1:F1}s", activity, seconds);
        if (seconds >= 1)
            DailyChallengeManager.Instance?.ProgressChallenge(activity, (int)seconds);
    }

    protected override void OnEnterBackground()
    {
        base.OnEnterBackground();
        StopCurrentTracking();
    }

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        Follow(_page);
    }
}
