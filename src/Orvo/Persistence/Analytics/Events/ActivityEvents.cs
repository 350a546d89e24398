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
    // Neither this nor ActivityId is ever set in this application.
    public float? RequiredDuration;
    public string? Url;
    public string? PreviousUrl;
    public string? ActivityId;
    public string? Key;
}

/// <summary>Something was chosen, usually by opening its URL.</summary>
public class SelectEvent : ActivityEvent
{
    /// <summary>"true" if the learner plays or practises on the page. Null if that isn't known.</summary>
    public string? IsActivity;
}

/// <summary>A page was entered. A URL such as "play/list" sends one event for each of its segments.</summary>
public class EnterEvent : ActivityEvent;

/// <summary>A page was left. The duration is the time for which it was open.</summary>
public class ExitEvent : ActivityEvent;

/// <summary>An activity was completed.</summary>
public class CompleteEvent : ActivityEvent;
