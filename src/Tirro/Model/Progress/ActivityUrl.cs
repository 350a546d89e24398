using System.Globalization;

namespace Tirro.Model;

/// <summary>What the learner does on a page.</summary>
public enum ActivityKind
{
    None,
    Video,
    Tuning,
    Song,
    Strumming,
    TempoTrainer,
    Jam,
    ChordQuiz,
    ChordMinute,
    ChordChallenge,
    Chords,
    EarTraining,
}

/// <summary>Tells from the URL of a page what the learner does there, and whether it was opened as a lesson, a task of
/// the daily practice, or a song of a playlist.</summary>
public readonly struct ActivityUrl(Url url)
{
    /// <summary>The parameter that says how a song begins.</summary>
    public const string ModeParameter = "mode";

    /// <summary>The mode of a song that begins by itself.</summary>
    public const string PlayMode = "play_all";

    /// <summary>The parameter with the index of a task of the daily practice.</summary>
    public const string TaskParameter = "practice_session_task";

    private const string SongsPath = "karaoke/";
    private const string PlayerPath = "/player/";

    private const string PracticeOverview = "practice/";

    private static readonly string[] ActivityRoots =
        ["eartraining/", SongsPath, "lesson/", PracticeOverview, "tune/", "video/"];

    /// <summary>The kinds of practice by a part of the path. The first match is used.</summary>
    private static readonly (string PathPart, ActivityKind Kind)[] PracticeKinds =
    [
        ("strum/", ActivityKind.Strumming), ("tempotrainer/", ActivityKind.TempoTrainer), ("jam/", ActivityKind.Jam),
        ("chordquiz/", ActivityKind.ChordQuiz), ("chordminute/", ActivityKind.ChordMinute),
        ("chordchallenge/", ActivityKind.ChordChallenge), ("chord/", ActivityKind.Chords),
        ("eartraining/", ActivityKind.EarTraining),
    ];

    /// <summary>Whether visits of the page are recorded: those of songs and lessons, and of everything that belongs to
    /// a module.</summary>
    public bool IsRecorded => IsSongPage || IsNamedLesson || StartsWith("learn/") || Collection is not null;

    /// <summary>Whether the page belongs to a song.</summary>
    public bool IsSongPage => StartsWith(SongsPath);

    /// <summary>Whether a song is played on the page. Some links to it end without the slash.</summary>
    public bool IsSongPlayer =>
        IsSongPage && url.Path.TrimEnd('/').EndsWith(PlayerPath.TrimEnd('/'), StringComparison.Ordinal);

    /// <summary>Whether the URL only names a lesson. It is then replaced by the URL of that lesson's song, video or
    /// practice.</summary>
    public bool IsNamedLesson => StartsWith("lesson/");

    /// <summary>Whether the page was opened as a lesson.</summary>
    public bool IsLesson => url.QueryContains("lesson_number");

    /// <summary>Whether the page was opened as a lesson of the learning path. Other lessons may belong to a
    /// collection.</summary>
    public bool IsLessonOfPath => IsLesson && url.QueryContains("module_number");

    /// <summary>Whether the page was opened as a task of the daily practice.</summary>
    public bool IsPracticeTask => url.QueryContains(TaskParameter);

    /// <summary>The index of the task in the daily practice, or null.</summary>
    public int? PracticeTaskIndex => GetNumber(TaskParameter);

    /// <summary>Whether the page is a task of that day's practice, and not of an older one. True if the URL doesn't
    /// name the day.</summary>
    public bool IsPracticeOf(DateTime day) =>
        url.GetQueryFirstParameter("practice_session_day") is not { } named || named == FormatDay(day);

    /// <summary>The name of the module to which the lesson belongs, or null.</summary>
    public string? Collection => url.GetQueryFirstParameter("collection");

    /// <summary>The id of the playlist from which the song was opened, or null.</summary>
    public string? Playlist => url.GetQueryFirstParameter("playlist");

    /// <summary>Whether the song begins by itself, as after the one before it in a playlist.</summary>
    public bool StartsPlaying => url.GetQueryFirstParameter(ModeParameter) == PlayMode;

    /// <summary>The number of the lesson in its module, or 0 if there is none.</summary>
    public int LessonNumber => GetNumber("lesson_number") ?? 0;

    /// <summary>Whether the learner plays or practises on the page, so that nothing may interrupt them.</summary>
    public bool IsActivity => url.Path != PracticeOverview && Array.Exists(ActivityRoots, StartsWith);

    public ActivityKind Kind
    {
        get
        {
            var path = url.Path ?? "";
            if (path.Contains("video/"))
                return ActivityKind.Video;
            if (path.Contains("tune/"))
                return ActivityKind.Tuning;
            // Strumming along with a song counts as practice.
            if (path.Contains("karaoke") && !path.Contains("/strum") && !path.Contains("/chords"))
                return ActivityKind.Song;
            return PracticeKinds.FirstOrDefault(practice => path.Contains(practice.PathPart)).Kind;
        }
    }

    public static ActivityUrl Parse(string? text) => new(Url.Parse(text));

    public static string GetPlayerUrl(string songId) => SongsPath + songId + PlayerPath;

    public static string FormatDay(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    private bool StartsWith(string prefix) => url.Path?.StartsWith(prefix, StringComparison.Ordinal) == true;

    private int? GetNumber(string name) =>
        int.TryParse(url.GetQueryFirstParameter(name), CultureInfo.InvariantCulture, out var number) ? number : null;
}
