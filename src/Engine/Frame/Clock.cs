namespace Engine;

/// <summary>Frame time. Read once as a frame begins, it stands still until the next one.</summary>
public sealed class Clock(TimeProvider provider)
{
    /// <summary>The longest step that scaled time makes in a frame.</summary>
    public const double MaxDelta = 0.1;

    private readonly long _start = provider.GetTimestamp();

    /// <summary>Time-outs and delays of asynchronous work run on this, as the frames do.</summary>
    public TimeProvider Provider => provider;

    /// <summary>Scaled seconds since the start.</summary>
    public double Time { get; private set; }

    public double UnscaledTime { get; private set; }

    /// <summary>Seconds since the start at this very moment, also within a frame.</summary>
    public double RealTime => provider.GetElapsedTime(_start).TotalSeconds;

    public float Delta { get; private set; }

    public float UnscaledDelta { get; private set; }

    /// <summary>The frame is as long as the pause before it was.</summary>
    public bool IsAfterPause { get; private set; }

    /// <summary>Nobody needed a frame before this one, so it came late.</summary>
    public bool IsAfterRest { get; private set; }

    public float Scale { get; set; } = 1;

    public long Frame { get; private set; }

    public DateTimeOffset UtcNow => provider.GetUtcNow();

    public DateTimeOffset LocalNow => provider.GetLocalNow();

    public TimeZoneInfo Zone => provider.LocalTimeZone;

    /// <summary>Until midnight, also where the clocks change before.</summary>
    public TimeSpan TimeUntilMidnight
    {
        get
        {
            var now = LocalNow;
            var midnight = now.Date.AddDays(1);
            return new DateTimeOffset(midnight, Zone.GetUtcOffset(midnight)) - now;
        }
    }

    /// <summary>Scaled time leaves out a pause; the others do not.</summary>
    internal void BeginFrame(bool afterPause, bool afterRest)
    {
        IsAfterPause = afterPause;
        IsAfterRest = afterRest;
        var now = RealTime;
        var step = now - UnscaledTime;
        var scaled = afterPause ? 0 : Math.Min(step, MaxDelta) * Scale;
        UnscaledTime = now;
        UnscaledDelta = (float)step;
        Time += scaled;
        Delta = (float)scaled;
        Frame++;
    }
}
