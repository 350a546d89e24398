using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Measures how long the learner stays with a lesson or a strumming practice. Time counts while frames do: not
/// while the window is hidden, and not while the computer sleeps.</summary>
public sealed class ActivityTimeTracker : SingletonBehaviour<ActivityTimeTracker>
{
    /// <summary>Seconds, and so many are lost if the program is cut off.</summary>
    private const float Interval = 15;

    private readonly Dictionary<ChallengeType, double> _sessionTimes = [];
    private ChallengeType _activity = ChallengeType.DoNotTrack;
    private double _since;

    /// <summary>Seconds of the present activity that count towards the challenge already.</summary>
    private int _countedSeconds;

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

    /// <summary>From one lesson to the next, the time goes on.</summary>
    public void StartTrackingActivity(ChallengeType activityType)
    {
        if (activityType == _activity)
            return;
        StopCurrentTracking();
        _activity = activityType;
        _since = Now;
        _countedSeconds = 0;
    }

    public void StopCurrentTracking()
    {
        var (activity, seconds) = (_activity, Now - _since);
        _activity = ChallengeType.DoNotTrack;
        if (activity == ChallengeType.DoNotTrack)
            return;
        _sessionTimes[activity] = GetTotalTimeForActivity(activity) + seconds;
        Log.Format("Stopped tracking {0}, session duration: {1:F1}s", activity, seconds);
        ProgressTimeBasedChallenge(activity, (int)seconds - _countedSeconds);
    }

    /// <summary>Counts the whole seconds so far towards the challenge, while the activity goes on.</summary>
    public void UpdateCurrentActivity()
    {
        if (_activity == ChallengeType.DoNotTrack)
            return;
        var told = _countedSeconds;
        _countedSeconds = (int)(Now - _since);
        ProgressTimeBasedChallenge(_activity, _countedSeconds - told);
    }

    public static void ProgressTimeBasedChallenge(ChallengeType type, int seconds)
    {
        if (seconds > 0)
            DailyChallengeManager.Instance?.ProgressChallenge(type, seconds);
    }

    protected override void StartStep()
    {
        base.StartStep();
        StartRoutine(ReportRegularly());
    }

    protected override void OnEnterBackground()
    {
        base.OnEnterBackground();
        StopCurrentTracking();
    }

    protected override void QuitStep()
    {
        StopCurrentTracking();
        base.QuitStep();
    }

    private IEnumerator<Wait> ReportRegularly()
    {
        while (true)
        {
            yield return Wait.Seconds(Interval);
            UpdateCurrentActivity();
        }
    }
}
