using Orvo.Remoting.Analytics;

namespace Tirro.Events.Tuner;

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

[EventName("tuning_settings")]
internal sealed class TuningSettingEvent : ITypedEvent
{
    public string? TuningType;
}
