namespace Engine;

/// <summary>The time of the current frame. Except for <see cref="RealTime"/>, values change only as a frame
/// begins.</summary>
public sealed class Clock(TimeProvider provider)
{
    /// <summary>The most seconds by which scaled time advances in a frame.</summary>
    public const double MaxDelta = 0.1;

    private readonly long _start = provider.GetTimestamp();

    /// <summary>The source of the time. Timeouts and delays of asynchronous work use it, too, so that tests can control
    /// them.</summary>
    public TimeProvider Provider => provider;

    /// <summary>Scaled seconds since the start.</summary>
    public double Time { get; private set; }

    public double UnscaledTime { get; private set; }

    /// <summary>Unscaled seconds since the start, up to this moment and not only to the beginning of the
    /// frame.</summary>
    public double RealTime => provider.GetElapsedTime(_start).TotalSeconds;

    /// <summary>Scaled seconds since the last frame.</summary>
    public float Delta { get; private set; }

    public float UnscaledDelta { get; private set; }

    /// <summary>Whether the application was paused before this frame.</summary>
    public bool IsAfterPause { get; private set; }

    /// <summary>Whether the host slept before this frame, because nothing moved.</summary>
    public bool IsAfterSleep { get; private set; }

    /// <summary>The speed of scaled time. Normally 1.</summary>
    public float Scale { get; set; } = 1;

    public long FrameCount { get; private set; }

    public DateTimeOffset UtcNow => provider.GetUtcNow();

    public DateTimeOffset LocalNow => provider.GetLocalNow();

    public TimeZoneInfo Zone => provider.LocalTimeZone;

    /// <summary>The time until local midnight, also on days on which the clocks change.</summary>
    public TimeSpan TimeUntilMidnight
    {
        get
        {
            var now = LocalNow;
            var midnight = now.Date.AddDays(1);
            return new DateTimeOffset(midnight, Zone.GetUtcOffset(midnight)) - now;
        }
    }

    /// <summary>Reads the time. Scaled time doesn't advance over a pause.</summary>
    internal void BeginFrame(bool afterPause, bool afterSleep)
    {
        IsAfterPause = afterPause;
        IsAfterSleep = afterSleep;
        var now = RealTime;
        var step = now - UnscaledTime;
        var scaled = afterPause ? 0 : Math.Min(step, MaxDelta) * Scale;
        UnscaledTime = now;
        UnscaledDelta = (float)step;
        Time += scaled;
        Delta = (float)scaled;
        FrameCount++;
    }
}
