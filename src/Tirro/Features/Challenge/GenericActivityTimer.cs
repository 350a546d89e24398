using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Tells the tracker by the page's address what the learner is doing, so that pages don't have to.</summary>
public sealed class GenericActivityTimer : BasicBehaviour
{
    private ChallengeType _activityType = ChallengeType.DoNotTrack;
    private bool _isPaused;

    /// <summary>Follows the learner to another page.</summary>
    public void Follow(string url)
    {
        _activityType = ActivityTimeTracker.GetActivityTypeFromUrl(url);
        ResumeTracking();
    }

    /// <summary>Starts the tracker, unless it is paused.</summary>
    public void StartTracking()
    {
        if (!_isPaused)
            ActivityTimeTracker.Instance?.StartTrackingActivity(_activityType);
    }

    /// <summary>Pauses the tracker, while the learner does nothing on the page.</summary>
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

    /// <summary>Resumes the tracker after any interaction.</summary>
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
