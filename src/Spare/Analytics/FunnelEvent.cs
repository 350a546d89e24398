namespace Orvo.Remoting.Analytics;

/// <summary>A stage on a way that many begin and fewer end.</summary>
[CarbonCopy("funnel")]
public class FunnelEvent : ITypedEvent
{
    [AppendToEventName("_{0}")]
    public string? FunnelId;
    [AppendToEventName("_{0}")]
    public int StageId;
    public string? PhaseName;
}
