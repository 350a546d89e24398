using Orvo.Remoting.Analytics;
using Tirro.Events.DailyChallenge;

namespace Tirro.Learn;

/// <summary>Reports which lessons and modules learners open and complete.</summary>
internal static class LessonAnalytics
{
    public static void Subscribe(ContentVisitStateController visits)
    {
        visits.OnContentCompleted.AddListener(TrackCompletedLesson);
        visits.OnCollectionCompleted.AddListener(TrackCompletedDay);
    }

    public static void OnNavigateToUrl(string url)
    {
        if (GetDetails(url) is not { Module.Length: > 0 } link)
            return;
        if (link.SongId.Length > 0)
        {
            Analytics.Track(new DailyContentSongEvent
            {
                Action = AnalyticsAction.Enter, Day = link.Module, SongId = link.SongId, Artist = link.Artist,
                SongName = link.SongName,
            });
        }

        if (link.Lesson.Length > 0)
        {
            TrackLesson(AnalyticsAction.Enter, link);
        }
        else
        {
            Analytics.Track(new DailyContentEvent
            {
                Action = AnalyticsAction.Enter, Referral = link.Referral, Day = link.Module,
                Collection = link.Collection,
            });
        }
    }

    public static void TrackCompletedLesson(string url)
    {
        if (GetDetails(url) is { } link)
            TrackLesson(AnalyticsAction.Complete, link);
    }

    /// <summary>Reports a completed module by its name. In the other events, the day is the module's number.</summary>
    public static void TrackCompletedDay(string collection) => Analytics.Track(new DailyContentCompletedEvent
    {
        Action = AnalyticsAction.Complete, Day = collection,
    });

    private static void TrackLesson(AnalyticsAction action, Parameters link) =>
        Analytics.Track(new DailyContentLessonEvent
        {
            Action = action, Day = link.Module, Lesson = link.Lesson, Collection = link.Collection,
        });

    /// <summary>Reads the parameters of a URL, or returns null if it has none. A parameter that occurs twice is
    /// ignored.</summary>
    private static Parameters? GetDetails(string url)
    {
        var byName = RouterSingleton.GetUrlParameters(url)
            .ToLookup(static pair => pair.Name, static pair => pair.Value);
        return byName.Count == 0 ? null : new(
            Get("module_number"), Get("lesson_number"), Get("artist"), Get("song"), Get("id"), Get("referral"),
            Get("collection"));

        string Get(string name) => byName[name].Count() == 1 ? byName[name].First() : "";
    }

    /// <summary>The parameters of a lesson's URL. Each is "" if it is missing.</summary>
    private sealed record Parameters(
        string Module, string Lesson, string Artist, string SongName, string SongId, string Referral,
        string Collection);
}
