using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Where any part of the application records what the learner did, and asks about it.</summary>
public static class Progression
{
    private const int MaxWeeks = 1000;
    private const int DaysOfWeek = 7;

    public static IMutableObservable<ProgressionData> ProgressionData =>
        CoreModelLocator.CoreModel.CursorProgressionData();

    private static Clock Clock => Stage.Running.Clock;

    private static DateTime Today => Clock.LocalNow.Date;

    /// <summary>Several may come in one frame: each finds its number as it is written. The time numbers them, for the
    /// learner may have gone on with another device meanwhile, and what was done there is not to be written
    /// over.</summary>
    public static void Progress(ProgressionEvent progressionEvent)
    {
        ProgressionData.CursorProgressionEvents().Swap(events =>
        {
            var number = Clock.UtcNow.ToUnixTimeMilliseconds();
            while (events.ContainsKey($"{number}"))
                number++;
            return events.Assoc($"{number}", progressionEvent);
        });
        ActivityNews.Own.Recorded.Raise(progressionEvent);
    }

    /// <summary>One that is claimed again takes the place of the earlier.</summary>
    public static void GainDiploma(DiplomaEvent diplomaEvent) => ProgressionData.CursorDiplomasEvents()
        .Swap(diplomas => diplomas.Assoc(diplomaEvent.diplomaId, diplomaEvent));

    public static DiplomaEvent? GetDiplomaWithId(IEnumerable<DiplomaEvent> diplomaEvents, string diplomaId) =>
        diplomaEvents.FirstOrDefault(diploma => diploma.diplomaId == diplomaId);

    /// <summary>The last rating of a song counts.</summary>
    public static void SetSongSelfAssessment(SongSelfAssessmentEvent songSelfAssessmentEvent) =>
        ProgressionData.CursorSongSelfAssessmentEvents()
            .Swap(ratings => ratings.Assoc(songSelfAssessmentEvent.songId, songSelfAssessmentEvent));

    /// <summary>No stars where there is no rating.</summary>
    public static int GetSongSelfAssessmentForSongId(
        IEnumerable<SongSelfAssessmentEvent> songSelfAssessmentEvents, string id) =>
        songSelfAssessmentEvents.FirstOrDefault(rating => rating.songId == id)?.starAmount ?? 0;

    /// <summary>The newest first, each with the date of a day on which something was done that counts.</summary>
    public static List<CompletedWeek> GetCompletedWeeks(IAssocable<string, ProgressionEvent> events) =>
    [
        .. PracticeHistory.Of(events).Played.DistinctBy(CompletedWeek.SundayOf)
            .Select(static date => new CompletedWeek(date)).OrderByDescending(static week => week.Date),
    ];

    public static int GetConsecutiveWeeks(IAssocable<string, ProgressionEvent>? events) =>
        events is null ? 0 : GetStreakLength(GetCompletedWeeks(events));

    /// <summary>The weeks in a row up to last week, and this one if it has begun. A week that lasts still may not break
    /// them.</summary>
    public static int GetStreakLength(IEnumerable<CompletedWeek> completedWeeks)
    {
        var weeks = completedWeeks.Select(static week => week.Sunday).ToHashSet();
        var length = weeks.Contains(WeekBefore(0)) ? 1 : 0;
        for (var back = 1; back < MaxWeeks && weeks.Contains(WeekBefore(back)); back++)
            length++;
        return length;
    }

    /// <summary>How much has been done today that counts towards the day's goal.</summary>
    public static int GetProgressionEventsForToday(IAssocable<string, ProgressionEvent> events) =>
        PracticeHistory.Of(events)[Today].Counted;

    /// <summary>The day's goal has been reached and recorded.</summary>
    public static bool CheckForCompletionEventForToday() => HasToday(ProgressionSubtype.DayComplete);

    /// <param name="subtype">Of the event.</param>
    /// <param name="isCounted">Only if it counts towards the day's goal by itself.</param>
    public static bool HasToday(ProgressionSubtype subtype, bool isCounted = false) =>
        PracticeHistory.Of(ProgressionData.Value.ProgressionEvents)[Today].Has(subtype, isCounted);

    /// <summary>The page of an activity tells its address once the learner has finished it.</summary>
    public static void Complete(string? address)
    {
        if (!string.IsNullOrEmpty(address))
            ActivityNews.Own.Finished.Raise(FinishedActivity.Of(address, ActivityNews.Own.LessonOf));
    }

    /// <summary>Whoever can't do a lesson, or needn't, goes on to the next one. It doesn't count as practice.</summary>
    public static void Skip(string? address)
    {
        if (!string.IsNullOrEmpty(address))
            ActivityNews.Own.Skipped.Raise(address);
    }

    /// <summary>Some weeks ago, or rather some days later than that.</summary>
    public static DateTime GetWeekDepth(int depth, int offset) =>
        Clock.LocalNow.DateTime.AddDays(offset - DaysOfWeek * depth);

    /// <summary>By sevens, whatever day they begin with.</summary>
    public static IEnumerable<IReadOnlyList<T>> SplitIntoWeeks<T>(IEnumerable<T> sequence) =>
        sequence.Chunk(DaysOfWeek);

    private static DateTime WeekBefore(int weeks) => CompletedWeek.SundayOf(GetWeekDepth(weeks, 0));
}
