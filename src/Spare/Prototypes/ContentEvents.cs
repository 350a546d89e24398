using Orvo.Remoting.Analytics;

namespace Tamsil.AnalyticsEvents;

/// <summary>Why the player has stopped using a piece of content.</summary>
public enum ContentCompleteType
{
    ContentEnd = 0,
    UserQuit = 1,
    UserFailed = 2,
    Error = 3,
}

/// <summary>A step on the way through a game, which shows where players give up.</summary>
public class FunnelEvent : ITypedEvent
{
    [Description("Human-readable name of the step")]
    public string? Label;
    [Description("Number of the step")]
    public int Index;
}

/// <summary>The parameters of all events on content.</summary>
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

/// <summary>The player is using a piece of content.</summary>
[EventName("activity_engagement")]
public class ContentEngagementEvent : ContentBaseEvent
{
    [Description("How much of the content was consumed, from 0 to 1")]
    public float? ConsumedPercentage;
}

/// <summary>The player has stopped using a piece of content.</summary>
[EventName("complete")]
public class ContentCompleteEvent : ContentEngagementEvent
{
    [Description("How it came to an end")]
    public string? Message;
    [Description("Seconds")]
    public float? ActivityDuration;
    public ContentCompleteType Reason;
}
