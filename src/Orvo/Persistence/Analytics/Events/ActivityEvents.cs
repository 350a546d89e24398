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

/// <summary>An address was opened. One navigation can enter and leave several levels, which have events of their
/// own.</summary>
public class SelectEvent : ActivityEvent
{
    /// <summary>"true" where the learner plays or practises on the page. Null where nobody knows.</summary>
    public string? IsActivity;
}

public class EnterEvent : ActivityEvent;

public class ExitEvent : ActivityEvent;

public class CompleteEvent : ActivityEvent;
