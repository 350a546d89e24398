using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Reads the path as it is described in its folder.</summary>
internal static class LessonReader
{
    private static readonly string[] Names =
        ["unit", "id", "tuning", "module", "icon", "can", "praise", "skip"];

    public static LearningPath Read(string text, IReadOnlyCollection<Score> songs)
    {
        List<Unit> units = [];
        foreach (var block in text.ReplaceLineEndings("\n").Split("\n\n", StringSplitOptions.RemoveEmptyEntries))
        {
            var lines = block.Split('\n', StringSplitOptions.RemoveEmptyEntries);
            var facts = lines.Select(static line => line.Split(": ", 2))
                .TakeWhile(static parts => parts.Length == 2 && Names.Contains(parts[0]))
                .ToDictionary(static parts => parts[0], static parts => parts[1]);
            try
            {
                if (facts.ContainsKey("unit"))
                    units.Add(ReadUnit(facts, units));
                else
                    units[^1].Modules.Add(ReadModule(facts, lines[facts.Count..], units, songs));
            }
            catch (Exception error) when (error is FormatException or KeyNotFoundException or ArgumentException)
            {
                throw new FormatException($"The path, at \"{lines[0]}\": {error.Message}", error);
            }
        }

        return new(units);
    }

    private static Unit ReadUnit(Dictionary<string, string> facts, List<Unit> units)
    {
        var isBaritone = facts.GetValueOrDefault("tuning") == "baritone";
        var number = 1 + units.Count(unit => unit.IsBaritone == isBaritone);
        return new(facts["unit"], facts["id"], number, isBaritone);
    }

    private static Module ReadModule(
        Dictionary<string, string> facts, string[] lessons, List<Unit> units, IReadOnlyCollection<Score> songs)
    {
        var unit = units[^1];
        var number = 1 + units.Where(other => other.IsBaritone == unit.IsBaritone).Sum(static u => u.Modules.Count);
        var prefix = unit.IsBaritone ? "B" : "";
        return new(unit, number, facts["module"], facts["icon"], facts["can"].Split("; "), facts["praise"],
            ReadLessons(lessons, $"{prefix}{number}.", songs))
        {
            SkipName = facts.GetValueOrDefault("skip"),
        };
    }

    /// <summary>In the order in which they are taught, whatever their numbers.</summary>
    private static Lesson[] ReadLessons(string[] lines, string module, IReadOnlyCollection<Score> songs)
    {
        Lesson[] lessons = [.. lines.Select(line => ReadLesson(line, module, songs))];
        for (var number = 1; number <= lessons.Length; number++)
            if (!Array.Exists(lessons, lesson => lesson.Number == number))
                throw new FormatException($"Lesson {module}{number} is missing.");
        return lessons;
    }

    private static Lesson ReadLesson(string line, string module, IReadOnlyCollection<Score> songs)
    {
        if (line.Split('|', StringSplitOptions.TrimEntries) is not [var head, var title, var practised, var minutes]
            || head.Split(' ') is not [var place, var kind])
            throw new FormatException($"\"{line}\" is not a lesson.");
        if (!place.StartsWith(module, StringComparison.Ordinal)
            || !int.TryParse(place[module.Length..], out var number))
            throw new FormatException($"Lesson {place} stands among those of {module}");
        Lesson lesson = new(number, Enum.Parse<LessonKind>(kind, ignoreCase: true), title, practised,
            int.Parse(minutes));
        if (lesson.Kind != LessonKind.Song)
            return lesson;
        var song = songs.FirstOrDefault(song => $"{song.Id}" == practised)
            ?? throw new FormatException($"There is no song {practised}.");
        return title.Length > 0 ? lesson : lesson with { Title = song.Title };
    }
}
