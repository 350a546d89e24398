/*
 * Holds plain data for analytics about entering or completing a module, lesson or song, with the
 * shared fields in the base.
 */
using Orvo.Remoting.Analytics;

namespace Tirro.Events.DailyChallenge;

internal enum AnalyticsAction
{
    Enter,
    Complete,
}

/// <summary>An event about the path, in which a module is called a day.</summary>
internal abstract class DailyBase : ITypedEvent
{
    /// <summary>
    /// Starts as Enter, the enum's first value, so an event for a completion must set it.
    /// </summary>
    public AnalyticsAction Action;
    public string? Day;
    public string? Collection;
    public EventCategory EventCategory = EventCategory.TirroPage;
}

internal sealed class DailyContentEvent : DailyBase
{
    public string? Referral;
}

internal sealed class DailyContentLessonEvent : DailyBase
{
    public string? Lesson;
}

internal sealed class DailyContentSongEvent : DailyBase
{
    public string? SongId;
    public string? Artist;
    public string? SongName;
}

internal sealed class DailyContentCompletedEvent : DailyBase;
