/*
 * Turns plain arguments into a typed event and passes it to Analytics.Track, without keeping any
 * state. The class of the event decides the name it is reported under: "select",
 * "activity_engagement" or "complete". Null arguments are passed on as they are.
 */
using Orvo.Remoting.Analytics;

namespace Tamsil.AnalyticsEvents;

/// <summary>Reports that content was opened, used or completed.</summary>
public static class MvpAnalytics
{
    public static void TrackContentImpression(string? subtype, string? stepId, string? label) =>
        Analytics.Track(new ContentImpressionEvent
        {
            ActivityType = ActivityType.Page, ActivitySubtype = subtype, StepId = stepId, EventLabel = label,
        });

    /// <summary>
    /// Despite its name, percentCompleted is a fraction from 0 to 1, so half of the content is 0.5.
    /// </summary>
    public static void TrackContentEngagement(
        string? subtype, string? stepId, string? label, float? percentCompleted = null) =>
        Analytics.Track(new ContentEngagementEvent
        {
            ActivitySubtype = subtype, StepId = stepId, EventLabel = label, ConsumedPercentage = percentCompleted,
        });

    /// <summary>
    /// The duration is in seconds. A player who quits halfway after a minute and a half is reported
    /// with UserQuit, a duration of 90 and a percentCompleted of 0.5.
    /// </summary>
    public static void TrackContentCompleted(
        string? subtype, string? stepId, string? label, ContentCompleteType type,
        string? completionReasonDescription = null, float? duration = null, float? percentCompleted = null) =>
        Analytics.Track(new ContentCompleteEvent
        {
            ActivitySubtype = subtype, StepId = stepId, EventLabel = label, Reason = type,
            Message = completionReasonDescription, ActivityDuration = duration, ConsumedPercentage = percentCompleted,
        });
}
