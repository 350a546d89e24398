using System.Text.Json.Nodes;
using System.Web;

namespace ContentBuilder.Documents;

/// <summary>Writes all lessons by their URLs, each with its position on the path, what it teaches, and the page that it
/// opens.</summary>
internal static class ActivityDocument
{
    /// <summary>Precedes chords whose strings are plucked one by one.</summary>
    private const string Picked = "@picked ";

    /// <summary>The parameter with which a strumming practice ends after some time. Only then does it count for the
    /// day.</summary>
    private const string WithEnd = "&lesson=strum";

    public static JsonObject Write(LearningPath path)
    {
        JsonObject nodes = [];
        foreach (var module in path.Modules)
        {
            foreach (var lesson in module.Lessons)
                nodes[module.AddressOf(lesson)] = Node(module, lesson);
        }

        AddWaysToVideos(path, nodes);
        return nodes;
    }

    /// <summary>Returns the URL of a video, which has its index among the module's videos, since they play one after
    /// another.</summary>
    public static string VideoOf(Module module, Lesson lesson) =>
        $"video/lesson/{module.Collection}.json?p=" +
        module.Lessons.Count(other => other.Kind == LessonKind.Video && other.Number <= lesson.Number);

    public static string AddressOfChord(Unit unit, string chord) =>
        $"learn/{(unit.IsBaritone ? "chord_bar" : "chord")}/{chord}";

    public static string AddressOfPattern(string pattern) => "practice/strum/" + pattern;

    private static JsonObject Node(Module module, Lesson lesson)
    {
        JsonObject node = new()
        {
            ["unit_number"] = module.Unit.Number, ["tuning_type"] = module.Unit.Tuning,
            ["collection"] = module.Collection, ["module_number"] = module.Number, ["lesson_number"] = lesson.Number,
            ["title"] = lesson.Title, ["subtitle"] = LineBelow(lesson), ["card_type"] = CardOf(lesson.Kind),
            ["link"] = LinkOf(module, lesson),
        };
        if (lesson.TaughtChord is { } chord)
            node["chords"] = chord;
        if (lesson.TaughtPattern is { } pattern)
            node["strum_patterns"] = pattern;
        // The tuner is a first page, too. Here it leads on with the lessons, and not to songs.
        if (lesson.Kind == LessonKind.Tune)
            node["navigate_back"] = "True";
        if (lesson.Kind == LessonKind.Song)
            node["content"] = new JsonObject { ["id"] = new JsonArray(lesson.Practised) };
        return node;
    }

    /// <summary>Adds the lesson that teaches a chord or a pattern under a second URL, which contains only the name of
    /// the chord or the pattern.</summary>
    private static void AddWaysToVideos(LearningPath path, JsonObject nodes)
    {
        foreach (var module in path.Modules)
        {
            foreach (var lesson in module.Lessons)
            {
                if (lesson is { Kind: LessonKind.Video, TaughtChord: { } chord })
                {
                    nodes[AddressOfChord(module.Unit, chord)] = new JsonObject
                    {
                        ["link"] = VideoOf(module, lesson), ["title"] = lesson.Title, ["subtitle"] = LineBelow(lesson),
                        ["card_type"] = CardOf(lesson.Kind), ["collection"] = "chords",
                    };
                }

                if (!module.Unit.IsBaritone && lesson.TaughtPattern is { } pattern)
                {
                    nodes[AddressOfPattern(pattern)] =
                        Tutorial(module, lesson, pattern, path.PatternNames.GetValueOrDefault(pattern, lesson.Title));
                }
            }
        }
    }

    private static JsonObject Tutorial(Module module, Lesson lesson, string pattern, string name)
    {
        var practice = module.Lessons.FirstOrDefault(other =>
            other.Kind == LessonKind.Strum && other.Practised.TrimStart('+').StartsWith(pattern + " "));
        JsonObject tutorial = new()
        {
            ["link"] = practice is null
                ? $"practice/strum/{pattern}?bpm=60&chords=C{WithEnd}" : LinkOf(module, practice),
            ["title"] = name, ["subtitle"] = "Strumming",
            ["card_type"] = CardOf(LessonKind.Strum), ["collection"] = "strum_patterns",
        };
        if (lesson.Kind == LessonKind.Video)
        {
            // Where a chord is taught as well, the pattern has a film of its own.
            tutorial["vimeo_id"] =
                lesson.TaughtChord is null ? PlaylistDocument.FileOf(module, lesson) : $"pattern-{pattern}.avi";
        }

        return tutorial;
    }

    private static string CardOf(LessonKind kind) => kind switch
    {
        LessonKind.Video => "video",
        LessonKind.Tune => "tune",
        LessonKind.Chord => "practice",
        LessonKind.Minute => "skill_practice",
        LessonKind.Quiz => "skill_quiz",
        LessonKind.Strum => "strum",
        LessonKind.Tempo => "skill_tempotrainer",
        LessonKind.Song => "play",
        _ => "skill_jam",
    };

    private static string LineBelow(Lesson lesson) => lesson.Kind switch
    {
        LessonKind.Video => $"Video · {lesson.Minutes} min",
        LessonKind.Tune => "Tuning",
        LessonKind.Chord => "Chord practice",
        LessonKind.Minute => "Chord minute",
        LessonKind.Quiz => "Chord quiz",
        LessonKind.Strum => "Strumming",
        LessonKind.Tempo => "Tempo trainer",
        LessonKind.Song => "Song",
        _ => "Jam",
    };

    private static string LinkOf(Module module, Lesson lesson)
    {
        var practised = lesson.Practised.Replace("+", "");
        var place = module.PlaceOf(lesson);
        return lesson.Kind switch
        {
            LessonKind.Video => VideoOf(module, lesson),
            LessonKind.Tune => "tune/",
            LessonKind.Chord when practised.StartsWith(Picked, StringComparison.Ordinal) =>
                $"practice/chord/{place}?picked=true&{Chords(practised[Picked.Length..].Split(", "))}",
            LessonKind.Chord => $"practice/chord/{place}?{Chords(practised.Split(", "))}",
            LessonKind.Minute => $"practice/chordminute/{place}?{Chords(practised)}",
            LessonKind.Quiz => $"practice/chordquiz/{place}?{Chords(practised)}",
            LessonKind.Strum => $"practice/strum/{Pattern(practised)}{WithEnd}",
            LessonKind.Tempo => $"practice/tempotrainer/{Pattern(practised)}",
            LessonKind.Song => $"karaoke/{practised}/player/",
            _ => $"practice/jam/{practised}",
        };
    }

    private static string Chords(params string[] blocks) => string.Join('&', blocks.Select(static block =>
        "chords=" + string.Join(',', block.Split(' ').Select(HttpUtility.UrlEncode))));

    /// <summary>Returns the end of a URL for "8-1 @60 C F": a pattern, its tempo and its chords.</summary>
    private static string Pattern(string practised) =>
        practised.Split(' ', 3) is [var pattern, ['@', .. var tempo], var chords]
            ? $"{pattern}?bpm={tempo}&{Chords(chords)}"
            : throw new FormatException($"\"{practised}\" is not a pattern, a tempo and chords.");
}
