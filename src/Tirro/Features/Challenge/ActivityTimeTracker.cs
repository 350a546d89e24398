using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Challenge;

/// <summary>Measures how long the learner spends on lessons and on strumming practice. Time only counts while frames
/// are drawn: not while the window is hidden or the computer sleeps.</summary>
public sealed class ActivityTimeTracker : SingletonBehaviour<ActivityTimeTracker>
{
    /// <summary>How often the running activity is added to the daily challenge. That much time is lost if the program
    /// is killed.</summary>
    private const float ReportIntervalSeconds = 15;

    /// <summary>The seconds spent on each activity today.</summary>
    private readonly Dictionary<ChallengeType, double> _secondsToday = [];

    /// <summary>The running activities. A strumming lesson is two at once.</summary>
    private IReadOnlyList<ChallengeType> _activities = [];
    private double _startTime;

    /// <summary>The seconds of the running activities that were added to the daily challenge already.</summary>
    private int _countedSeconds;

    private static double Now => Stage.Running.Clock.Time;

    /// <summary>Returns the activity that a page counts as, or DoNotTrack.</summary>
    public static ChallengeType GetActivityTypeFromUrl(string url) =>
        ActivityUrl.Parse(url).IsLessonOfPath ? ChallengeType.SpendTimeLearning
            : IsStrumming(url) ? ChallengeType.SpendTimeStrumming : ChallengeType.DoNotTrack;

    public static bool IsStrumming(string url) =>
        FinishedActivity.FromUrl(url, ActivityEvents.Current.FindLesson).Kind
            is ActivityKind.Strumming or ActivityKind.TempoTrainer;

    /// <summary>The seconds spent on an activity today, without the one that is still running.</summary>
    public double GetTotalTimeForActivity(ChallengeType activityType) => _secondsToday.GetValueOrDefault(activityType);

    public void ResetDailyTimes()
    {
        StopCurrentTracking();
        _secondsToday.Clear();
    }

    /// <summary>Starts the clock for these activities. From one lesson to the next it runs on.</summary>
    public void StartTrackingActivity(params IReadOnlyList<ChallengeType> activityTypes)
    {
        if (activityTypes.SequenceEqual(_activities))
            return;
        StopCurrentTracking();
        _activities = activityTypes;
        _startTime = Now;
        _countedSeconds = 0;
    }

    public void StopCurrentTracking()
    {
        var activities = _activities;
        var seconds = Now - _startTime;
        _activities = [];
        foreach (var activity in activities)
        {
            _secondsToday[activity] = GetTotalTimeForActivity(activity) + seconds;
            Log.Format("Stopped tracking {0}, session duration: {1:F1}s", activity, seconds);
            ProgressTimeBasedChallenge(activity, (int)seconds - _countedSeconds);
        }
    }

    /// <summary>Adds the whole seconds since the last call to the challenge, while the activity continues.</summary>
    public void UpdateCurrentActivity()
    {
        var alreadyCounted = _countedSeconds;
        _countedSeconds = (int)(Now - _startTime);
        foreach (var activity in _activities)
            ProgressTimeBasedChallenge(activity, _countedSeconds - alreadyCounted);
    }

    /// <summary>Adds seconds to today's challenge, if one of its objectives asks for this activity.</summary>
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
            yield return Wait.Seconds(ReportIntervalSeconds);
            UpdateCurrentActivity();
        }
    }
}
