using Tirro.Model;

namespace Tirro.Challenge;

/// <summary>Starts and stops the <see cref="ActivityTimeTracker"/> by the URL of the open page, so that pages needn't
/// do it themselves.</summary>
public sealed class GenericActivityTimer : BasicBehaviour
{
    /// <summary>The activities of the open page.</summary>
    private IReadOnlyList<ChallengeType> _activityTypes = [];
    private bool _isPaused;

    /// <summary>Switches to the activities of the page that has just opened.</summary>
    public void OnPageOpened(string url)
    {
        _activityTypes = ActivityTimeTracker.GetActivityTypeFromUrl(url) switch
        {
            ChallengeType.DoNotTrack => [],
            // A strumming lesson is learning and strumming at once.
            ChallengeType.SpendTimeLearning when ActivityTimeTracker.IsStrumming(url) =>
                [ChallengeType.SpendTimeLearning, ChallengeType.SpendTimeStrumming],
            var type => [type],
        };
        ResumeTracking();
    }

    /// <summary>Starts the clock, unless it is paused.</summary>
    public void StartTracking()
    {
        if (!_isPaused)
            ActivityTimeTracker.Instance?.StartTrackingActivity(_activityTypes);
    }

    /// <summary>Stops the clock while the learner does nothing on the page.</summary>
    public void PauseTracking()
    {
        _isPaused = true;
        ActivityTimeTracker.Instance?.StopCurrentTracking();
    }

    public void ResumeTracking()
    {
        _isPaused = false;
        StartTracking();
    }

    /// <summary>Resumes a paused clock: the learner is active again.</summary>
    public void OnActivityInteraction()
    {
        if (_isPaused)
            ResumeTracking();
    }

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        StartTracking();
    }
}
