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

/// <summary>What an address stands for. Its path says what is done there, and its query what it was opened
/// for.</summary>
public readonly struct ActivityAddress(Url url)
{
    private const string Songs = "karaoke/";
    private const string Player = "/player/";

    private const string PracticeOverview = "practice/";

    private static readonly string[] ActivityRoots =
        ["eartraining/", Songs, "lesson/", PracticeOverview, "tune/", "video/"];

    /// <summary>The first that a path contains tells.</summary>
    private static readonly (string Piece, ActivityKind Kind)[] Practices =
    [
        ("strum/", ActivityKind.Strumming), ("tempotrainer/", ActivityKind.TempoTrainer), ("jam/", ActivityKind.Jam),
        ("chordquiz/", ActivityKind.ChordQuiz), ("chordminute/", ActivityKind.ChordMinute),
        ("chordchallenge/", ActivityKind.ChordChallenge), ("chord/", ActivityKind.Chords),
    ];

    /// <summary>What can be learned, and what belongs to a module: it leaves a trail.</summary>
    public bool IsLearned => IsOfSong || IsNamedLesson || IsBelow("learn/") || Collection is not null;

    /// <summary>Any page of a song.</summary>
    public bool IsOfSong => IsBelow(Songs);

    /// <summary>Where a song is played. Some links to it end without the slash.</summary>
    public bool IsPlayer => IsOfSong && url.Path.TrimEnd('/').EndsWith(Player.TrimEnd('/'), StringComparison.Ordinal);

    /// <summary>A lesson by its name, which leads on to its song, film or practice.</summary>
    public bool IsNamedLesson => IsBelow("lesson/");

    /// <summary>A lesson, or what one leads to.</summary>
    public bool IsLesson => url.QueryContains("lesson_number");

    /// <summary>A lesson that says where it stands on the learning path. Others may belong to a collection.</summary>
    public bool IsLessonOfPath => IsLesson && url.QueryContains("module_number");

    /// <summary>One of the tasks of a day's practice.</summary>
    public bool IsPracticeTask => url.QueryContains("practice_session_task");

    /// <summary>Its place among them.</summary>
    public int? PracticeTask => NumberOf("practice_session_task");

    /// <summary>Whether it is a task of that day. The next day has others in its place.</summary>
    public bool IsPracticeOf(DateTime day) =>
        url.GetQueryFirstParameter("practice_session_day") is not { } named || named == NameOf(day);

    /// <summary>The module.</summary>
    public string? Collection => url.GetQueryFirstParameter("collection");

    /// <summary>The list that it was opened from.</summary>
    public string? Playlist => url.GetQueryFirstParameter("playlist");

    /// <summary>0, which no module has, if it tells none.</summary>
    public int LessonNumber => NumberOf("lesson_number") ?? 0;

    /// <summary>Whether the learner plays or practises on the page, so that nothing may interrupt them.</summary>
    public bool IsActivity => url.Path != PracticeOverview && Array.Exists(ActivityRoots, IsBelow);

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

    public static string PlayerOf(string songId) => Songs + songId + Player;

    public static string NameOf(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    private bool IsBelow(string place) => url.Path?.StartsWith(place, StringComparison.Ordinal) == true;

    private int? NumberOf(string name) =>
        int.TryParse(url.GetQueryFirstParameter(name), CultureInfo.InvariantCulture, out var number) ? number : null;
}
