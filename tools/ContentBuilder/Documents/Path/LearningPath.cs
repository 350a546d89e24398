using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>All units, modules and lessons in their order. The baritone ukulele has a path of its own.</summary>
internal sealed record LearningPath(IReadOnlyList<Unit> Units)
{
    /// <summary>The names of the strumming patterns by their numbers, such as "8-2".</summary>
    public IReadOnlyDictionary<string, string> PatternNames { get; init; } = new Dictionary<string, string>();

    public IEnumerable<Module> Modules => Units.SelectMany(static unit => unit.Modules);

    public IEnumerable<(string Path, string Text)> Documents =>
        [("pages/activity_nodes.json", ActivityDocument.Write(this).ToJsonString()), .. ModuleDocument.WriteAll(this),
            .. PathDocument.WriteAll(this), .. PlaylistDocument.WriteAll(this), .. ListDocument.WriteAll(this)];

    public static LearningPath Read(string content, IReadOnlyCollection<Score> songs) =>
        LessonReader.Read(
            File.ReadAllText(Path.Combine(content, "path", "lessons.txt")), PathWords.Read(content, songs));
}

/// <summary>A unit of the path. Each path counts its units from 1.</summary>
internal sealed record Unit(string Name, string Id, int Number, bool IsBaritone)
{
    public List<Module> Modules { get; } = [];

    public string Tuning => IsBaritone ? "baritone" : "standard";
}

/// <summary>A module of a unit. Its number counts all modules of the path.</summary>
internal sealed record Module(
    Unit Unit, int Number, string Name, string Icon, string[] Abilities, string Praise, Lesson[] Lessons)
{
    /// <summary>What the module teaches, for learners who skip all modules before it.</summary>
    public string? SkipName { get; init; }

    /// <summary>The name of the module in the learner's progress, and of its page.</summary>
    public string Collection => $"{(Unit.IsBaritone ? "module_bar" : "module")}_{Unit.Number}_{Number}";

    public int Minutes => Lessons.Sum(static lesson => lesson.Minutes);

    /// <summary>Returns "4-3" for lesson 3 of module 4. Its video has the same name.</summary>
    public string PlaceOf(Lesson lesson) => $"{(Unit.IsBaritone ? "b" : "")}{Number}-{lesson.Number}";

    /// <summary>Returns the URL of a lesson. It stays the same if the lesson opens another page later.</summary>
    public string AddressOf(Lesson lesson) => "lesson/" + PlaceOf(lesson);
}

/// <param name="Number">The number in the learner's progress. It never changes, while the order may.</param>
/// <param name="Practised">What the lesson practises, as it is written. The format depends on the kind.</param>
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
