namespace Orvo.UI;

/// <summary>Whether a page was opened or left.</summary>
public enum NavigationType
{
    Enter = 0,
    Exit = 1,
}

/// <summary>Measures how long a page was open, without the time in the background.</summary>
internal sealed class NavigationTimingData(DateTime now)
{
    public DateTime BeginTiming { get; private set; } = now;

    public TimeSpan AccumulatedTime { get; private set; }

    public void AccumulateTime(DateTime now)
    {
        AccumulatedTime += now - BeginTiming;
        BeginTiming = now;
    }

    public void ResumeFromNow(DateTime now) => BeginTiming = now;
}
