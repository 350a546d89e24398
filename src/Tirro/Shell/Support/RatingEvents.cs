using Orvo.Remoting.Analytics;

namespace Tirro.Events.UI;

internal sealed class RatingTriggerEvent : ITypedEvent
{
    public string? TriggerSource;
}

internal sealed class FeedbackRatingVisitEvent : ITypedEvent
{
    public string? Result;
    public string? TriggerSource;
    public int Stars;
}
