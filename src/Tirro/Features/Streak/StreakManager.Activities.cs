using Tirro.Model;
using Tirro.Shell;
using static Tirro.Model.ProgressionSubtype;

namespace Tirro.Streak;

// Records what the learner does.
public sealed partial class StreakManager
{
    /// <summary>Raised with the activity's URL and its kind, just before it is recorded.</summary>
    public SceneEvent<string, string> OnProgressionEventLogged { get; } = new();

    /// <summary>Records an activity. It counts towards the daily goal and the streak if <paramref name="streakItem"/>
    /// is true.</summary>
    public void SendProgressionEvent(ProgressionSubtype subtype, string id, bool streakItem)
    {
        OnProgressionEventLogged.Raise(id, $"{subtype}");
        Progression.Progress(new()
        {
            id = id, progressionSubtype = subtype, streakItem = streakItem,
            Timestamp = Stage.Running.Clock.UtcNow.UtcDateTime,
        });
    }

    /// <summary>Records that today's goal is reached, unless it was recorded before.</summary>
    public void OnDailyGoalCompletion(string url)
    {
        if (!Progression.CheckForCompletionEventForToday())
            SendProgressionEvent(DayComplete, url, streakItem: false);
    }

    /// <summary>Records a reward by the name of a <see cref="ProgressionSubtype"/>. Other names are ignored. The reward
    /// doesn't count towards the daily goal, since the activity that earned it does.</summary>
    /// <param name="name">The name.</param>
    /// <param name="url">The URL under which it is recorded, or null for that of the current page.</param>
    public void OnProgressionItemCompleted(string name, string? url = null)
    {
        if (Enum.TryParse(name, out ProgressionSubtype subtype))
            SendProgressionEvent(subtype, url ?? RouterSingleton.CurrentUrl, streakItem: false);
    }

    /// <summary>Records a finished activity. It can be recorded as several events, but only one of them counts towards
    /// the daily goal.</summary>
    public void OnStreakItemCompleted(FinishedActivity activity)
    {
        var isLesson = activity.ActivityUrl.IsLessonOfPath;
        if (isLesson)
            SendProgressionEvent(Lesson, activity.Url, streakItem: true);
        // A repeated lesson counts only as a lesson.
        if (activity.IsRepeated || GetSubtype(activity) is not { } subtype)
            return;
        // Tuning within a lesson doesn't count as the day's first tuning.
        if (subtype != FirstTuningOfDay || !Progression.HasToday(FirstTuningOfDay, isCounted: !isLesson))
            SendProgressionEvent(subtype, activity.Url, streakItem: !isLesson);
        if (subtype == SongPlay && IsFirstToday(FirstSongOfDay))
            SendProgressionEvent(FirstSongOfDay, activity.Url, streakItem: false);
    }

    private static ProgressionSubtype? GetSubtype(FinishedActivity activity) => activity.Kind switch
    {
        ActivityKind.Video => GetVideoSubtype(activity),
        ActivityKind.Tuning => FirstTuningOfDay,
        ActivityKind.Song => SongPlay,
        ActivityKind.Strumming => StrumPractice,
        ActivityKind.TempoTrainer => TempoTrainer,
        ActivityKind.Jam => Jam,
        ActivityKind.ChordQuiz => ChordQuiz,
        ActivityKind.ChordMinute => ChordMinute,
        ActivityKind.ChordChallenge => ChordChallenge,
        ActivityKind.Chords => ChordPractice,
        ActivityKind.EarTraining => ProgressionSubtype.EarTraining,
        _ => null,
    };

    private static ProgressionSubtype? GetVideoSubtype(FinishedActivity activity) => activity.ActivityUrl switch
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

    private static bool IsFirstToday(ProgressionSubtype subtype) => !Progression.HasToday(subtype);
}
