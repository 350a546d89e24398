namespace Orvo.Remoting.Analytics;

/// <summary>An activity that the learner began, left or completed. Durations are in seconds, details are
/// JSON.</summary>
public class ActivityEvent : ITypedEvent
{
    public EventCategory EventCategory;
    public string? EventLabel;
    public string? StepId;
    public ActivityType ActivityType;
    public string? ActivitySubtype;
    public string? ActivityDetails;
    public DateTime ActivityTimestamp;
    public float? ActivityDuration;
    // Never set in this application, like the activity's id.
    public float? RequiredDuration;
    public string? Url;
    public string? PreviousUrl;
    public string? ActivityId;
    public string? Key;
}

/// <summary>Something was chosen, usually by opening its address.</summary>
public class SelectEvent : ActivityEvent
{
    /// <summary>"true" where the learner plays or practises on the page. Null where nobody knows.</summary>
    public string? IsActivity;
}

/// <summary>A page was entered. In an address such as "play/list", each level counts as one.</summary>
public class EnterEvent : ActivityEvent;

/// <summary>A page was left, after being open for this duration.</summary>
public class ExitEvent : ActivityEvent;

/// <summary>Not used today.</summary>
public class CompleteEvent : ActivityEvent;
