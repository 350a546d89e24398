using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Tells the tracker what the learner is doing. The address of the page says which it is, so no page has
/// to.</summary>
public sealed class GenericActivityTimer : BasicBehaviour
{
    private ChallengeType _activityType = ChallengeType.DoNotTrack;
    private bool _isPaused;

    /// <summary>To the page that is shown now.</summary>
    public void Follow(string url)
    {
        _activityType = ActivityTimeTracker.GetActivityTypeFromUrl(url);
        ResumeTracking();
    }

    /// <summary>Not while it is paused.</summary>
    public void StartTracking()
    {
        if (!_isPaused)
            ActivityTimeTracker.Instance?.StartTrackingActivity(_activityType);
    }

    /// <summary>The learner is on the page, but doing nothing there.</summary>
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

    /// <summary>Whoever does something is back.</summary>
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
