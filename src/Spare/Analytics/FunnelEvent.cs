namespace Orvo.Remoting.Analytics;

/// <summary>A step of a funnel, a path that many users begin and fewer complete.</summary>
[CarbonCopy("funnel")]
public class FunnelEvent : ITypedEvent
{
    [AppendToEventName("_{0}")]
    public string? FunnelId;
    [AppendToEventName("_{0}")]
    public int StageId;
    public string? PhaseName;
}
