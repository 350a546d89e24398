using Orvo.Remoting.Analytics;

namespace Tamsil.AnalyticsEvents;

public enum ContentCompleteType
{
    ContentEnd = 0,
    UserQuit = 1,
    UserFailed = 2,
    Error = 3,
}

public class FunnelEvent : ITypedEvent
{
    [Description("Human-readable name of the step")]
    public string? Label;
    [Description("Number of the step")]
    public int Index;
}

[AbstractEvent(AbstractEventKind.BaseClass)]
public class ContentBaseEvent : ITypedEvent
{
    [Description("Human-readable label of the activity")]
    public string? EventLabel;
    [Description("The step that contains the activity")]
    public string? StepId;
    public ActivityType ActivityType;
    public string? ActivitySubtype;
}

[EventName("select")]
[Description("The player has opened a piece of content")]
public class ContentImpressionEvent : ContentBaseEvent;

[EventName("activity_engagement")]
public class ContentEngagementEvent : ContentBaseEvent
{
    [Description("How much of the content was consumed, from 0 to 1")]
    public float? ConsumedPercentage;
}

[EventName("complete")]
public class ContentCompleteEvent : ContentEngagementEvent
{
    [Description("How it came to an end")]
    public string? Message;
    [Description("Seconds")]
    public float? ActivityDuration;
    public ContentCompleteType Reason;
}
