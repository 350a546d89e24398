using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Records what the learner did, and answers questions about it.</summary>
public static class Progression
{
    /// <summary>The maximum length of a streak, in weeks.</summary>
    private const int MaxWeeks = 1000;
    private const int DaysPerWeek = 7;

    public static IMutableObservable<ProgressionData> ProgressionData =>
        CoreModelLocator.CoreModel.CursorProgressionData();

    private static Clock Clock => Stage.Running.Clock;

    private static DateTime Today => Clock.LocalNow.Date;

    /// <summary>Records an event under its time in milliseconds, or the next free number. Two devices of one learner
    /// then don't overwrite each other's events.</summary>
    public static void Progress(ProgressionEvent progressionEvent)
    {
        ProgressionData.CursorProgressionEvents().Swap(events =>
        {
            var number = Clock.UtcNow.ToUnixTimeMilliseconds();
            while (events.ContainsKey($"{number}"))
                number++;
            return events.Assoc($"{number}", progressionEvent);
        });
        ActivityEvents.Current.Recorded.Raise(progressionEvent);
    }

    /// <summary>Records a diploma. One that is claimed again replaces the earlier.</summary>
    public static void GainDiploma(DiplomaEvent diplomaEvent) => ProgressionData.CursorDiplomasEvents()
        .Swap(diplomas => diplomas.Assoc(diplomaEvent.diplomaId, diplomaEvent));

    public static DiplomaEvent? GetDiplomaWithId(IEnumerable<DiplomaEvent> diplomaEvents, string diplomaId) =>
        diplomaEvents.FirstOrDefault(diploma => diploma.diplomaId == diplomaId);

    /// <summary>Records how the learner rated a song. Replaces an earlier rating.</summary>
    public static void SetSongSelfAssessment(SongSelfAssessmentEvent songSelfAssessmentEvent) =>
        ProgressionData.CursorSongSelfAssessmentEvents()
            .Swap(ratings => ratings.Assoc(songSelfAssessmentEvent.songId, songSelfAssessmentEvent));

    /// <summary>The learner's rating of a song in stars, or 0 if there is none.</summary>
    public static int GetSongSelfAssessmentForSongId(
        IEnumerable<SongSelfAssessmentEvent> songSelfAssessmentEvents, string id) =>
        songSelfAssessmentEvents.FirstOrDefault(rating => rating.songId == id)?.starAmount ?? 0;

    /// <summary>Returns the weeks with an event that counts towards the daily goal, newest first. Each holds the date
    /// of such an event.</summary>
    public static List<CompletedWeek> GetCompletedWeeks(IAssocable<string, ProgressionEvent> events) =>
    [
        .. PracticeHistory.ForEvents(events).DaysWithCountedEvents.DistinctBy(CompletedWeek.SundayOf)
            .Select(static date => new CompletedWeek(date)).OrderByDescending(static week => week.Date),
    ];

    /// <summary>Returns the events with their times in the learner's time zone. An event without a time stays
    /// so.</summary>
    public static IEnumerable<ProgressionEvent> SetToLocalTime(IEnumerable<ProgressionEvent> events)
    {
        var zone = Clock.Zone;
        return events.Select(entry => entry.Timestamp == default ? entry : entry with
        {
            Timestamp = TimeZoneInfo.ConvertTime(new DateTimeOffset(entry.Timestamp), zone).DateTime,
        });
    }

    /// <summary>Returns the length of the learner's streak, in weeks.</summary>
    public static int GetConsecutiveWeeks(IAssocable<string, ProgressionEvent>? events) =>
        events is null ? 0 : GetStreakLength(GetCompletedWeeks(events));

    /// <summary>Returns the number of weeks in a row up to the last one, and with the current one if something was done
    /// in it already.</summary>
    public static int GetStreakLength(IEnumerable<CompletedWeek> completedWeeks)
    {
        var weeks = completedWeeks.Select(static week => week.Sunday).ToHashSet();
        var length = weeks.Contains(GetSunday(0)) ? 1 : 0;
        for (var weeksAgo = 1; weeksAgo < MaxWeeks && weeks.Contains(GetSunday(weeksAgo)); weeksAgo++)
            length++;
        return length;
    }

    /// <summary>The number of today's events that count towards the daily goal.</summary>
    public static int GetProgressionEventsForToday(IAssocable<string, ProgressionEvent> events) =>
        PracticeHistory.ForEvents(events)[Today].CountedEvents;

    /// <summary>Whether it is recorded that the daily goal was reached today.</summary>
    public static bool CheckForCompletionEventForToday() => HasToday(ProgressionSubtype.DayComplete);

    /// <summary>Whether an event of this type was recorded today.</summary>
    /// <param name="isCounted">Whether only events that count towards the daily goal are asked for.</param>
    public static bool HasToday(ProgressionSubtype subtype, bool isCounted = false) =>
        PracticeHistory.ForEvents(ProgressionData.Value.ProgressionEvents)[Today].Has(subtype, isCounted);

    /// <summary>Raises <see cref="ActivityEvents.Finished"/>. Called by the page of an activity once the learner has
    /// finished it.</summary>
    public static void Complete(string? url)
    {
        if (!string.IsNullOrEmpty(url))
            ActivityEvents.Current.Finished.Raise(FinishedActivity.FromUrl(url, ActivityEvents.Current.FindLesson));
    }

    /// <summary>Raises <see cref="ActivityEvents.Skipped"/>. The path then continues with the next lesson, and nothing
    /// counts as practice.</summary>
    public static void Skip(string? url)
    {
        if (!string.IsNullOrEmpty(url))
            ActivityEvents.Current.Skipped.Raise(url);
    }

    /// <summary>Returns the time that lies <paramref name="depth"/> weeks back, and from there <paramref
    /// name="offset"/> days ahead.</summary>
    public static DateTime GetWeekDepth(int depth, int offset) =>
        Clock.LocalNow.DateTime.AddDays(offset - DaysPerWeek * depth);

    /// <summary>Splits days into groups of seven, whatever weekday the first one is.</summary>
    public static IEnumerable<IReadOnlyList<T>> SplitIntoWeeks<T>(IEnumerable<T> sequence) =>
        sequence.Chunk(DaysPerWeek);

    private static DateTime GetSunday(int weeksAgo) => CompletedWeek.SundayOf(GetWeekDepth(weeksAgo, 0));
}
