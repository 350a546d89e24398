/*
 * Turns the text of the lessons into a LearningPath in one pass from top to bottom. The methods
 * share one cursor, _at: ReadBlock gathers the facts at the top of a block and adds a unit or a
 * module, and ReadLessons consumes the lines of a module's lessons. Check compares each lesson
 * with the known words and with _taught, so the order of the lines matters: a chord or pattern
 * must be marked as new before another lesson can practise it. A FormatException leaves the cursor
 * where it is, from which Read takes the line number.
 */
using ContentBuilder.Chords;

namespace ContentBuilder.Documents;

/// <summary>Reads the path, which content/path/README.md describes. Errors name the line, and say what would be
/// right.</summary>
internal sealed class LessonReader
{
    /// <summary>
    /// A line that starts with none of these names ends the facts of a block and is read as a
    /// lesson.
    /// </summary>
    private static readonly string[] Names =
        ["unit", "id", "tuning", "module", "icon", "can", "praise", "skip"];

    private readonly PathWords _words;
    private readonly string[] _lines;
    private readonly List<Unit> _units = [];

    /// <summary>The chords and patterns taught so far on the path of the current unit, each with its lesson.</summary>
    private readonly Dictionary<string, string> _taught = [];
    private int _at;

    private LessonReader(string[] lines, PathWords words) => (_lines, _words) = (lines, words);

    private bool IsInBlock => _at < _lines.Length && _lines[_at].Length > 0;

    public static LearningPath Read(string text, PathWords words)
    {
        LessonReader reader = new(
            [.. text.ReplaceLineEndings("\n").Split('\n').Select(static line => line.Trim())], words);
        try
        {
            // ReadBlock stops at an empty line or at the end of the text, so this step skips only
            // the empty line.
            for (; reader._at < reader._lines.Length; reader._at++)
            {
                if (reader.IsInBlock)
                    reader.ReadBlock();
            }
        }
        catch (FormatException error)
        {
            throw new FormatException($"lessons.txt, line {reader._at + 1}: {error.Message}", error);
        }

        return new(reader._units) { PatternNames = words.PatternNames };
    }

    private void ReadBlock()
    {
        Dictionary<string, string> facts = [];
        // The split is at the first ": " only, so a value may contain another. Lines are trimmed,
        // so "can:" without a value is no fact and fails as a lesson. If a name is repeated, the
        // last value counts.
        for (; IsInBlock && _lines[_at].Split(": ", 2) is [var name, var value] && Names.Contains(name); _at++)
            facts[name] = name == "icon" ? Known.Name(name, _words.Icons, value) : value;
        if (facts.ContainsKey("unit"))
            _units.Add(ReadUnit(facts));
        else if (_units is [.., var unit])
            unit.Modules.Add(ReadModule(facts, unit));
        else
            throw new FormatException("The first module needs a unit above it.");
        // ReadLessons runs to the end of a block, so lines are left only after a unit. If a module
        // follows without an empty line, its facts end up among those of the unit, and its first
        // lesson arrives here.
        if (IsInBlock)
            throw new FormatException("Between a unit and its first module stands an empty line.");
    }

    private Unit ReadUnit(Dictionary<string, string> facts)
    {
        var isBaritone = facts.GetValueOrDefault("tuning") == "baritone";
        // The two tunings share no taught chords or patterns. The units of one tuning need to
        // stand together: if the path returns to a tuning, it begins with nothing taught, although
        // the numbers go on.
        if (_units is [.., var before] && before.IsBaritone != isBaritone)
            _taught.Clear();
        var number = 1 + _units.Count(unit => unit.IsBaritone == isBaritone);
        return new(facts["unit"], Fact(facts, "id"), number, isBaritone);
    }

    private Module ReadModule(Dictionary<string, string> facts, Unit unit)
    {
        // The current unit is in _units already, but the new module is not in the unit yet. If the
        // first unit has three modules, the first module of the second unit is number 4.
        var number = 1 + _units.Where(other => other.IsBaritone == unit.IsBaritone).Sum(static u => u.Modules.Count);
        var prefix = unit.IsBaritone ? "B" : "";
        // Arguments are evaluated from left to right, so a missing fact is reported before
        // ReadLessons moves the cursor away from it.
        return new(unit, number, Fact(facts, "module"), Fact(facts, "icon"), Fact(facts, "can").Split("; "),
            Fact(facts, "praise"), ReadLessons($"{prefix}{number}."))
        {
            SkipName = facts.GetValueOrDefault("skip"),
        };
    }

    /// <summary>Reads the lessons of a module. Their order is that of the lines, not of their numbers.</summary>
    private Lesson[] ReadLessons(string module)
    {
        List<Lesson> lessons = [];
        for (; IsInBlock; _at++)
        {
            var lesson = ReadLesson(module);
            if (lessons.Exists(other => other.Number == lesson.Number))
            {
                throw new FormatException(
                    $"Another lesson has the number {module}{lesson.Number}. A new one takes the next free number.");
            }

            lessons.Add(lesson);
        }

        // The numbers differ from each other, so they are complete if 1 up to their count all
        // occur. Lessons 1, 3, 2 pass in that order; 1 and 3 alone fail, as 2 is missing.
        for (var number = 1; number <= lessons.Count; number++)
        {
            if (!lessons.Exists(lesson => lesson.Number == number))
                throw new FormatException($"Above this line, lesson {module}{number} is missing.");
        }

        return [.. lessons];
    }

    private Lesson ReadLesson(string module)
    {
        if (_lines[_at].Split('|', StringSplitOptions.TrimEntries)
                is not [var head, var title, var practised, var duration]
            || head.Split(' ') is not [var place, var name])
        {
            throw new FormatException("This is neither a lesson, such as '4.2 strum | Steady eighths | 8-2 @60 C | 1', "
                + $"nor a fact, such as 'icon: star'. Facts are {string.Join(", ", Names)}.");
        }

        // The prefix ends with a dot, so "42.1" does not pass for a lesson of module "4.".
        if (!place.StartsWith(module, StringComparison.Ordinal)
            || !int.TryParse(place[module.Length..], out var number))
        {
            throw new FormatException($"Lessons of this module are {module}1, {module}2 and so on, and not {place}.");
        }

        if (!int.TryParse(duration, out var minutes))
            throw new FormatException($"'{duration}' are no minutes, such as 2.");
        var kinds = Enum.GetNames<LessonKind>().Select(static kind => kind.ToLowerInvariant());
        // Enum.Parse would also accept a number such as "3", so the name is checked against the
        // list first.
        var kind = Enum.Parse<LessonKind>(Known.Name("kind of lesson", kinds, name), ignoreCase: true);
        Lesson lesson = new(number, kind, title, TidySpaces(practised), minutes);
        // This has to come before the search for the title: it rejects an unknown song with a
        // helpful error, where First would throw one without a line.
        Check(lesson, place);
        return kind == LessonKind.Song && title.Length == 0
            ? lesson with { Title = _words.Songs.First(song => $"{song.Id}" == lesson.Practised).Title }
            : lesson;
    }

    /// <summary>Leaves one space between two words and none before a comma, as the documents need it.</summary>
    private static string TidySpaces(string practised) => string.Join(", ",
        practised.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(static block => string.Join(' ', block.Split(' ', StringSplitOptions.RemoveEmptyEntries))));

    /// <summary>
    /// Checks the format that the kind demands, then each chord and pattern. For songs and jams,
    /// the words are replaced by the chords that they contain, so a song passes only if all its
    /// chords are taught.
    /// </summary>
    private void Check(Lesson lesson, string place)
    {
        var words = lesson.Practised.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        switch (lesson.Kind)
        {
            case LessonKind.Song:
                Known.Name("song", _words.Songs.Select(static song => $"{song.Id}"), lesson.Practised);
                words =
                [
                    .. _words.Songs.First(song => $"{song.Id}" == lesson.Practised).Bars
                        .SelectMany(static bar => bar.Chords).Select(static chord => $"{chord.Name}"),
                ];
                break;
            case LessonKind.Jam:
                words = _words.Jams[Known.Name("jam", _words.Jams.Keys, lesson.Practised)];
                break;
            case LessonKind.Chord or LessonKind.Quiz when words.Length == 0:
                throw new FormatException("This lesson needs its chords, such as C Am.");
            case LessonKind.Minute when words.Length != 2:
                throw new FormatException("A minute is about two chords, such as C Am.");
            case LessonKind.Strum or LessonKind.Tempo
                when words is not [_, ['@', .. var tempo], _, ..] || !int.TryParse(tempo, out _):
                throw new FormatException(
                    $"'{lesson.Practised}' is not a pattern, its tempo and its chords, such as 8-2 @60 C.");
            case LessonKind.Video when Array.Find(words, static word => word[0] != '+') is { } plain:
                throw new FormatException($"What a video teaches has a '+' before it: +{plain}.");
        }

        foreach (var word in words.Select(static word => word.Trim(',')).Where(static word => word[0] != '@'))
            CheckTaught(word.TrimStart('+'), word[0] == '+', place);
    }

    private void CheckTaught(string word, bool isNew, string place)
    {
        if (word.Length == 0)
            throw new FormatException("Behind a '+' stands what the lesson teaches, such as +C.");
        if (char.IsDigit(word[0]))
        {
            Known.Name("pattern", _words.PatternNames.Keys, word);
        }
        else if (ChordName.Parse(word) is var (root, type)
            && !(ChordName.Roots.Contains(root) && ChordShapes.Types.Contains(type)))
        {
            throw new FormatException($"No chord is called {word}.");
        }

        // A new word is recorded at once, so it passes the next check and counts for the words
        // after it in the same lesson.
        if (isNew && !_taught.TryAdd(word, place))
            throw new FormatException($"Lesson {_taught[word]} teaches {word} already: here it has no '+'.");
        if (!_taught.ContainsKey(word))
            throw new FormatException($"No lesson above teaches {word}. The one that does has +{word}.");
    }

    private static string Fact(Dictionary<string, string> facts, string name) =>
        facts.GetValueOrDefault(name) ?? throw new FormatException($"Above this line, '{name}: …' is missing.");
}
