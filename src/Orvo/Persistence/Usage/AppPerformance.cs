using Orvo.Remoting.Analytics;

namespace Orvo.Usage;

/// <summary>A measurement. <see cref="Value"/> is in seconds, except for the type "view_fps", whose three values are
/// the average, lowest and highest frame rate.</summary>
public sealed class AppPerformanceEvent : ITypedEvent
{
    public string? Type;
    public string? SubType;
    public double Value;
    public double Value2;
    public double Value3;
}

/// <summary>Reports how long the start took, and the frame rate of each view.</summary>
public sealed class AppPerformance : SingletonBehaviour<AppPerformance>
{
    private double _appBeginTime;
    private string? _fpsTrackerViewName;

    public bool WasOnboarding { get; set; }

    private double SecondsSinceBegin => Stage.Running.Clock.RealTime - _appBeginTime;

    /// <summary>Reports the start, before any service is ready.</summary>
    public void TrackAppBeganBooting()
    {
        _appBeginTime = Stage.Running.Clock.RealTime;
        AnalyticsEvent.LogEventDirectly(new AppPerformanceEvent { Type = "app_began_booting" });
    }

    public void TrackAppOnboarding()
    {
        WasOnboarding = true;
        Analytics.Track(new AppPerformanceEvent { Type = "app_onboarding", Value = SecondsSinceBegin });
    }

    public void TrackAppBooted() =>
        Analytics.Track(new AppPerformanceEvent { Type = "app_booted", SubType = "normal", Value = SecondsSinceBegin });

    public void TrackAppBootedAfterOnboarding() =>
        Analytics.Track(
            new AppPerformanceEvent { Type = "app_booted", SubType = "after_onboarding", Value = SecondsSinceBegin });

    public void StartFpsTracking(string viewName)
    {
        _fpsTrackerViewName = viewName;
        if (Object.Get<FpsTracker>() is { } tracker)
            tracker.Enabled = true;
    }

    public void StopFpsTracking()
    {
        if (Object.Get<FpsTracker>() is not { } tracker)
            return;
        Analytics.Track(new AppPerformanceEvent
        {
            Type = "view_fps", SubType = _fpsTrackerViewName,
            Value = tracker.AverageFps, Value2 = tracker.MinFps, Value3 = tracker.MaxFps,
        });
        tracker.Enabled = false;
    }
}
