/*
 * Checks videos.txt in two steps. Open looks at the form of each row and then makes the studio;
 * Check takes a studio, films its scripts and compares them with the video lessons of the path.
 * Both use the rows read at construction, whose indices give the line numbers in errors. The first
 * fault found ends the check with a FormatException.
 */
using System.Text.RegularExpressions;
using ContentBuilder.Chords;
using ContentBuilder.Videos;

namespace ContentBuilder.Documents;

/// <summary>Checks the scripts of all videos before anything is written. Errors name the line.</summary>
internal sealed partial class ScriptCheck(string content)
{
    private readonly string[] _rows = File.ReadAllLines(Path.Combine(content, "path", "videos.txt"));

    public Studio Open()
    {
        for (var i = 0; i < _rows.Length; i++)
        {
            if (_rows[i] != _rows[i].Trim())
                throw Fault(i, "No line begins or ends with a blank, and those between films are empty.");
            // A film's first row is its lesson's number: the first of the file or one below an
            // empty row. The rows after it, up to the next empty one, are its lines.
            var isFirst = i == 0 || _rows[i - 1].Length == 0;
            if (isFirst && _rows[i].Length > 0 && (i + 1 == _rows.Length || _rows[i + 1].Length == 0))
                throw Fault(i, "Below its lesson's number, this film has no lines yet.");
            if (!isFirst && _rows[i].Length > 0)
            {
                if (_rows[i].Split('|') is not [_, var cues])
                    throw Fault(i, "A line is what is said, a '|' and what is seen meanwhile: 'All strings ring.|~'.");
                if (Array.Find(cues.Split(' '), static cue => !IsCue(cue)) is { } unknown)
                    throw Fault(i, $"There is no cue '{unknown}'. All that there are stand in README.md beside it.");
            }
        }

        return new(content);
    }

    public void Check(Studio studio, LearningPath path)
    {
        var wanted = path.Modules
            .SelectMany(static module => module.Lessons.Where(static lesson => lesson.Kind == LessonKind.Video)
                .Select(lesson => module.PlaceOf(lesson))).ToHashSet();
        foreach (var script in studio.Scripts)
        {
            // A row such as 1.2 becomes 1-2, the form of the script's id and of PlaceOf.
            var row = Array.FindIndex(_rows, row => row.ToLowerInvariant().Replace('.', '-') == script.Id);
            if (row < 0)
                continue;
            var seconds = Film(studio, script, row).Pictures.Count / (double)Videos.Film.Pace;
            // Scripts of patterns are filmed, so that faults in their cues show, but they belong
            // to no lesson and may have any length.
            if (script.Id.StartsWith("pattern-", StringComparison.Ordinal))
                continue;
            if (!wanted.Remove(script.Id))
                throw Fault(row, $"No lesson in lessons.txt is the video {_rows[row]}.");
            if (seconds is < 30 or > 90)
                throw Fault(row, $"This film lasts {seconds:0} seconds. From 30 to 90 are right.");
        }

        if (wanted.Count > 0)
            throw new FormatException($"videos.txt has no script for lesson {wanted.First().Replace('-', '.')}.");
    }

    private Take Film(Studio studio, Script script, int row)
    {
        try
        {
            return studio.Film(script);
        }
        catch (FormatException error)
        {
            // The search starts at the film's own first row, as another film above may have the
            // same line. It finds a row only if the error's message quotes it whole.
            var line = Array.FindIndex(_rows, row, other => other.Contains('|') && error.Message.Contains(other));
            throw Fault(line, error.InnerException is FormatException inner ? inner.Message
                : "A cue isn't whole, or names a pattern, a string or a chord that there isn't.");
        }
    }

    /// <summary>
    /// The cue C-G~ loses its ~ and counts as the chords C and G; three chords joined are refused.
    /// </summary>
    private static bool IsCue(string cue) => Sign().IsMatch(cue)
        || cue.TrimEnd('~').Split('-') is { Length: 1 or 2 } chords && chords.All(static chord => chord.Length > 0
            && ChordName.Parse(chord) is var (root, type) && ChordName.Roots.Contains(root)
            && ChordShapes.Types.Contains(type));

    private static FormatException Fault(int row, string message) => new($"videos.txt, line {row + 1}: {message}");

    /// <summary>Matches all cues except for the names of chords.</summary>
    [GeneratedRegex(
        @"^(neck|hand|uke:(lap|arm|neck|pegs)|peg[+-]|~[A-G]?|[dux.]!?|\d>[A-G]+\d|(off|stay)\d|\d+-\d@\d+(:.+)?)$")]
    private static partial Regex Sign();
}
