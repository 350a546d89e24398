using System.Globalization;

namespace Tirro.Learning;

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
}

/// <summary>Reads a page's address. Its path says what the learner does there, and its query for what the page was
/// opened.</summary>
public readonly struct ActivityAddress(Url url)
{
    private const string Songs = "karaoke/";
    private const string Player = "/player/";

    private const string PracticeOverview = "practice/";

    private static readonly string[] ActivityRoots =
        ["eartraining/", Songs, "lesson/", PracticeOverview, "tune/", "video/"];

    /// <summary>The kinds of practice by a part of the path. The first match is used.</summary>
    private static readonly (string Piece, ActivityKind Kind)[] Practices =
    [
        ("strum/", ActivityKind.Strumming), ("tempotrainer/", ActivityKind.TempoTrainer), ("jam/", ActivityKind.Jam),
        ("chordquiz/", ActivityKind.ChordQuiz), ("chordminute/", ActivityKind.ChordMinute),
        ("chordchallenge/", ActivityKind.ChordChallenge), ("chord/", ActivityKind.Chords),
    ];

    /// <summary>Whether visits of the page are recorded: those of songs and lessons, and of everything that belongs to
    /// a module.</summary>
    public bool IsRecorded => IsSongPage || IsNamedLesson || StartsWith("learn/") || Collection is not null;

    /// <summary>Whether it is one of a song's pages.</summary>
    public bool IsSongPage => StartsWith(Songs);

    /// <summary>Whether it is the page on which a song is played. Some links to it end without the slash.</summary>
    public bool IsSongPlayer =>
        IsSongPage && url.Path.TrimEnd('/').EndsWith(Player.TrimEnd('/'), StringComparison.Ordinal);

    /// <summary>Whether it names a lesson, and leads on to that lesson's song, film or practice.</summary>
    public bool IsNamedLesson => StartsWith("lesson/");

    /// <summary>Whether it is a lesson, or the page to which a lesson leads.</summary>
    public bool IsLesson => url.QueryContains("lesson_number");

    /// <summary>Whether it is a lesson of the learning path. Others may belong to a collection.</summary>
    public bool IsLessonOfPath => IsLesson && url.QueryContains("module_number");

    /// <summary>Whether the page was opened as a task of the daily practice.</summary>
    public bool IsPracticeTask => url.QueryContains("practice_session_task");

    /// <summary>The index of the task in the daily practice, or null.</summary>
    public int? PracticeTask => NumberOf("practice_session_task");

    /// <summary>Whether it is a task of that day's practice, and not of an older one. True if the address doesn't name
    /// the day.</summary>
    public bool IsPracticeOf(DateTime day) =>
        url.GetQueryFirstParameter("practice_session_day") is not { } named || named == FormatDay(day);

    /// <summary>The name of the module to which the lesson belongs, or null.</summary>
    public string? Collection => url.GetQueryFirstParameter("collection");

    /// <summary>The id of the playlist from which the song was opened, or null.</summary>
    public string? Playlist => url.GetQueryFirstParameter("playlist");

    /// <summary>The number of the lesson in its module, or 0 if there is none.</summary>
    public int LessonNumber => NumberOf("lesson_number") ?? 0;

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
            // To strum along with a song is practice.
            if (path.Contains("karaoke") && !path.Contains("/strum") && !path.Contains("/chords"))
                return ActivityKind.Song;
            return Practices.FirstOrDefault(practice => path.Contains(practice.Piece)).Kind;
        }
    }

    public static ActivityAddress Of(string? address) => new(Url.Parse(address));

    public static string GetPlayerUrl(string songId) => Songs + songId + Player;

    public static string FormatDay(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    private bool StartsWith(string prefix) => url.Path?.StartsWith(prefix, StringComparison.Ordinal) == true;

    private int? NumberOf(string name) =>
        int.TryParse(url.GetQueryFirstParameter(name), CultureInfo.InvariantCulture, out var number) ? number : null;
}
