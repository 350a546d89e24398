using Orvo.Remoting.Analytics;

namespace Tirro.Events.Tuner;

/// <summary>Reports what the learner does in the tuner, and which strings are in tune.</summary>
[EventName("tuner")]
internal sealed class TunePageEvent : ITypedEvent
{
    public string? Action;
    public string? TunerMode;
    public string? ActiveString;
    public string? TunedStrings;
    public string? TuningType;
    public int TunedStringCount;
}

/// <summary>Reported when the learner has chosen another tuning.</summary>
[EventName("tuning_settings")]
internal sealed class TuningSettingEvent : ITypedEvent
{
    public string? TuningType;
    public string? FormerTuningType;
}
