using Tirro.Model;
using static Tirro.Model.ChallengeType;
using static Tirro.Model.ProgressionSubtype;

namespace Tirro.Learning;

/// <summary>What a finished activity is, told by its address.</summary>
public sealed partial class StreakManager
{
    /// <summary>The first that an address contains tells.</summary>
    private static readonly (string Address, ProgressionSubtype Subtype, ChallengeType Challenge)[] Practices =
    [
        ("strum/", StrumPractice, CompleteStrummingPractices), ("tempotrainer/", TempoTrainer, DoNotTrack),
        ("jam/", ProgressionSubtype.Jam, JamAlongToJamTrack), ("chordquiz/", ChordQuiz, CompleteQuizzes),
        ("chordminute/", ChordMinute, CompleteChordPractices),
        ("chordchallenge/", ChordChallenge, CompleteChordPractices),
        ("chord/", ChordPractice, CompleteChordPractices),
    ];

    private static readonly Dictionary<string, ProgressionSubtype> Videos = new()
    {
        ["progression_skill"] = StrumVideoLesson, ["progression_chords"] = ChordVideoLesson,
        ["progression_routine"] = RoutineVideoLesson, ["progression_songs"] = SongVideoLesson,
    };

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
    public void OnStreakItemCompleted(string url)
    {
        var isLesson = url.Contains("lesson_number=") && url.Contains("module_number");
        if (!isLesson)
        {
            Record(url, url, Url.Parse(url).GetQueryFirstParameter("collection") switch
            {
                "chords" => ChordVideoLesson,
                not null when url.Contains("lesson_number=") => Video,
                _ => null,
            }, streakItem: true);
            return;
        }

        SendProgressionEvent(Lesson, url, streakItem: true);
        var query = ContentVisitData.GetUrlParams(url);
        var (collection, lesson) = (query.GetValueOrDefault("collection", ""), query["lesson_number"]);
        var visits = Model.Value.ContentVisits;
        // One that is done again is only a lesson.
        if (visits.WithCollectionLessonCompleted(collection, lesson) == visits)
            return;
        var node = ActivityDataManager.Instance?.GetNode(JsonNode.TryNumber(lesson, out var number) ? number.AsInt : 0,
            collection) ?? JsonNode.Missing;
        Record(node["link"].AsText, url,
            Videos.TryGetValue(node["card_type"].AsText, out var video) ? video : null, streakItem: false);
        Challenge(CompleteNextLessons);
    }

    private void Record(string activity, string url, ProgressionSubtype? video, bool streakItem)
    {
        if (activity.Contains("video/"))
        {
            if (video is { } kind)
                SendProgressionEvent(kind, url, streakItem);
        }
        else if (activity.Contains("tune/"))
        {
            if (IsFirstToday(FirstTuningOfDay))
                SendProgressionEvent(FirstTuningOfDay, url, streakItem);
            Practice.Swap(static data => data with { DailyTuningCompletion = true });
            Challenge(TuneUkulele);
        }
        // To strum along with a song is practice.
        else if (activity.Contains("karaoke") && !activity.Contains("/strum") && !activity.Contains("/chords"))
        {
            RecordSong(url, streakItem);
        }
        else if (Practices.FirstOrDefault(practice => activity.Contains(practice.Address))
            is { Address: not null } found)
        {
            SendProgressionEvent(found.Subtype, url, streakItem);
            Challenge(found.Challenge);
        }
    }

    private void RecordSong(string url, bool streakItem)
    {
        SendProgressionEvent(SongPlay, url, streakItem);
        if (IsFirstToday(FirstSongOfDay))
            SendProgressionEvent(FirstSongOfDay, url, streakItem: false);
        Practice.Swap(static data => data with { DailySongCompletion = true });
        Challenge(PlaySongs);
    }

    /// <summary>By the learner's calendar: a day may have begun since anybody looked.</summary>
    private static bool IsFirstToday(ProgressionSubtype subtype) => !Progression.HasToday(subtype);

    private static void Challenge(ChallengeType type)
    {
        if (type != DoNotTrack)
            DailyChallengeManager.Instance?.ProgressChallenge(type, 1);
    }
}
