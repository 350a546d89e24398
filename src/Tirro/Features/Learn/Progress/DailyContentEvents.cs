using Orvo.Remoting.Analytics;

namespace Tirro.Events.DailyChallenge;

/// <summary>Whether content was opened or completed.</summary>
internal enum AnalyticsAction
{
    Enter,
    Complete,
}

/// <summary>An event about the path, in which a module is called a day.</summary>
internal abstract class DailyBase : ITypedEvent
{
    public AnalyticsAction Action;
    public string? Day;
    public string? Collection;
    public EventCategory EventCategory = EventCategory.TirroPage;
}

/// <summary>Reported when a module's page is opened.</summary>
internal sealed class DailyContentEvent : DailyBase
{
    public string? Referral;
}

/// <summary>Reported when a lesson is opened or completed.</summary>
internal sealed class DailyContentLessonEvent : DailyBase
{
    public string? Lesson;
}

/// <summary>Reported when the song of a lesson is opened.</summary>
internal sealed class DailyContentSongEvent : DailyBase
{
    public string? SongId;
    public string? Artist;
    public string? SongName;
}

/// <summary>Reported when a module is completed.</summary>
internal sealed class DailyContentCompletedEvent : DailyBase;
