using Tirro.Model;
using static Tirro.Model.ProgressionSubtype;

namespace Tirro.Learning;

/// <summary>What is recorded of a finished activity.</summary>
public sealed partial class StreakManager
{
    /// <summary>The address of the activity and the kind of event, before it is recorded.</summary>
    public SceneEvent<string, string> OnProgressionEventLogged { get; } = new();

    public void SendProgressionEvent(ProgressionSubtype subtype, string id, bool streakItem)
    {
        OnProgressionEventLogged.Raise(id, $"{subtype}");
        Progression.Progress(new()
        {
            id = id, progressionSubtype = subtype, streakItem = streakItem,
            Timestamp = Stage.Running.Clock.UtcNow.UtcDateTime,
        });
    }

    /// <summary>Once a day.</summary>
    public void OnDailyGoalCompletion(string url)
    {
        if (!Progression.CheckForCompletionEventForToday())
            SendProgressionEvent(DayComplete, url, streakItem: false);
    }

    /// <summary>A reward, by the name of its kind. What has no kind of its own is not recorded. What has earned it has
    /// counted towards the day's goal already.</summary>
    public void OnProgressionItemCompleted(string name)
    {
        if (Enum.TryParse(name, out ProgressionSubtype subtype))
            SendProgressionEvent(subtype, RouterSingleton.CurrentUrl, streakItem: false);
    }

    /// <summary>However much is recorded of one activity, it counts once towards the day's goal.</summary>
    public void OnStreakItemCompleted(FinishedActivity activity)
    {
        var isLesson = activity.Address.IsLessonOfPath;
        if (isLesson)
            SendProgressionEvent(Lesson, activity.Url, streakItem: true);
        // One that is done again is only a lesson.
        if (activity.IsRepeated || SubtypeOf(activity) is not { } subtype)
            return;
        // A lesson has counted as one, and leaves the day's quick tuning to be done.
        if (subtype != FirstTuningOfDay || !Progression.HasToday(FirstTuningOfDay, isCounted: !isLesson))
            SendProgressionEvent(subtype, activity.Url, streakItem: !isLesson);
        if (subtype == SongPlay && IsFirstToday(FirstSongOfDay))
            SendProgressionEvent(FirstSongOfDay, activity.Url, streakItem: false);
    }

    private static ProgressionSubtype? SubtypeOf(FinishedActivity activity) => activity.Kind switch
    {
        ActivityKind.Video => SubtypeOfVideo(activity),
        ActivityKind.Tuning => FirstTuningOfDay,
        ActivityKind.Song => SongPlay,
        ActivityKind.Strumming => StrumPractice,
        ActivityKind.TempoTrainer => TempoTrainer,
        ActivityKind.Jam => Jam,
        ActivityKind.ChordQuiz => ChordQuiz,
        ActivityKind.ChordMinute => ChordMinute,
        ActivityKind.ChordChallenge => ChordChallenge,
        ActivityKind.Chords => ChordPractice,
        _ => null,
    };

    private static ProgressionSubtype? SubtypeOfVideo(FinishedActivity activity) => activity.Address switch
    {
        { IsLessonOfPath: true } => activity.CardType switch
        {
            "progression_skill" => StrumVideoLesson,
            "progression_chords" => ChordVideoLesson,
            "progression_routine" => RoutineVideoLesson,
            "progression_songs" => SongVideoLesson,
            _ => null,
        },
        { Collection: "chords" } => ChordVideoLesson,
        { Collection: not null, IsLesson: true } => Video,
        _ => null,
    };

    /// <summary>By the learner's calendar: a day may have begun since anybody looked.</summary>
    private static bool IsFirstToday(ProgressionSubtype subtype) => !Progression.HasToday(subtype);
}
