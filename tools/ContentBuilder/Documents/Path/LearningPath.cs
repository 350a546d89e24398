using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Everything that is taught, in its order. Whoever plays a baritone has a path of their own.</summary>
internal sealed record LearningPath(IReadOnlyList<Unit> Units)
{
    /// <summary>By the number that lessons know them by.</summary>
    public IReadOnlyDictionary<string, string> PatternNames { get; init; } = new Dictionary<string, string>();

    public IEnumerable<Module> Modules => Units.SelectMany(static unit => unit.Modules);

    public IEnumerable<(string Path, string Text)> Documents =>
        [("pages/activity_nodes.json", ActivityDocument.Write(this).ToJsonString()), .. ModuleDocument.WriteAll(this),
            .. PathDocument.WriteAll(this), .. PlaylistDocument.WriteAll(this), .. ListDocument.WriteAll(this)];

    public static LearningPath Read(string content, IReadOnlyCollection<Score> songs) =>
        LessonReader.Read(
            File.ReadAllText(Path.Combine(content, "path", "lessons.txt")), PathWords.Read(content, songs));
}

/// <summary>Units are numbered again on each path.</summary>
internal sealed record Unit(string Name, string Id, int Number, bool IsBaritone)
{
    public List<Module> Modules { get; } = [];

    public string Tuning => IsBaritone ? "baritone" : "standard";
}

/// <summary>Numbers continue through all units of a path.</summary>
internal sealed record Module(
    Unit Unit, int Number, string Name, string Icon, string[] Abilities, string Praise, Lesson[] Lessons)
{
    /// <summary>What it teaches, for those who would skip all before it.</summary>
    public string? SkipName { get; init; }

    /// <summary>The name by which the learner's progress knows it, and that of its page.</summary>
    public string Collection => $"{(Unit.IsBaritone ? "module_bar" : "module")}_{Unit.Number}_{Number}";

    public int Minutes => Lessons.Sum(static lesson => lesson.Minutes);

    /// <summary>"4-3" for the third lesson of module 4; its video has the same name.</summary>
    public string PlaceOf(Lesson lesson) => $"{(Unit.IsBaritone ? "b" : "")}{Number}-{lesson.Number}";

    /// <summary>Stays the same, wherever the lesson leads.</summary>
    public string AddressOf(Lesson lesson) => "lesson/" + PlaceOf(lesson);
}

/// <param name="Number">Its name for good. Where it stands among the others may change.</param>
/// <param name="Practised">As it is written; what it says depends on the kind.</param>
internal sealed record Lesson(int Number, LessonKind Kind, string Title, string Practised, int Minutes)
{
    public string? TaughtChord => Taught.FirstOrDefault(static word => char.IsLetter(word[0]));

    public string? TaughtPattern => Taught.FirstOrDefault(static word => char.IsDigit(word[0]));

    private IEnumerable<string> Taught =>
        Practised.Split(' ').Where(static word => word.StartsWith('+')).Select(static word => word[1..]);
}

internal enum LessonKind
{
    Video,
    Tune,
    Chord,
    Minute,
    Quiz,
    Strum,
    Tempo,
    Song,
    Jam,
}
