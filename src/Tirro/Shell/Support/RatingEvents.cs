using Orvo.Remoting.Analytics;

namespace Tirro.Events.UI;

/// <summary>Reports that the learner was asked for a rating.</summary>
internal sealed class RatingTriggerEvent : ITypedEvent
{
    public string? TriggerSource;
}

/// <summary>Reports how the learner has left the rating popup, and the chosen stars.</summary>
internal sealed class FeedbackRatingVisitEvent : ITypedEvent
{
    public string? Result;
    public string? TriggerSource;
    public int Stars;
}
