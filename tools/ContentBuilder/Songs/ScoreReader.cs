/*
 * Turns the text of a song into a Score, line by line. ReadLine either stores a fact, written as
 * "name: value", or hands a bar, written as "chords | melody", to ReadBar; Read then builds the
 * score from what has gathered. The metre must stand above the first bar, because ReadBar needs
 * its beats.
 */
using System.Globalization;
using ContentBuilder.Chords;

namespace ContentBuilder.Songs;

/// Reads songs as they are described in the folder of songs.
internal static class ScoreReader
{
    /// From A to G, above C.
    private static readonly int[] Steps = [9, 11, 0, 2, 4, 5, 7];

    public static Score Read(string text, string name)
    {
        Dictionary<string, string> facts = [];
        List<Bar> bars = [];
        var lines = text.ReplaceLineEndings("\n").Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            // Pitch indexes without checks, so a note such as h4 asks for Steps[7], which is out
            // of range, and a bar above the metre meets a missing key; both are reported with file
            // and line.
            try
            {
                ReadLine(lines[i].Trim(), facts, bars);
            }
            catch (Exception error) when (error is FormatException or IndexOutOfRangeException or KeyNotFoundException)
            {
                throw new FormatException($"{name}, line {i + 1}: {error.Message}", error);
            }
        }

        if (bars.Count < 3 || bars[0].Chords.Length > 0)
            throw new FormatException($"{name}: a song begins with a bar without chords and has some with them.");
        return new(int.Parse(facts["id"]), facts["title"], facts["writers"], Number(facts["tempo"]), facts["metre"],
            facts["strum"], facts["tags"].Split(", "), [.. bars]);
    }

    private static void ReadLine(string line, Dictionary<string, string> facts, List<Bar> bars)
    {
        if (line.Length == 0 || line[0] == '[')
            return;
        // The bar is tried first. A fact is cut only at its first colon and space, so a title may
        // hold another.
        if (line.Split('|') is [var chords, var melody])
            bars.Add(ReadBar(Words(chords), Words(melody), int.Parse(facts["metre"].Split('/')[0])));
        else if (line.Split(": ", 2) is [var name, var value])
            facts[name] = value;
        else
            throw new FormatException("Neither a fact nor a bar.");
    }

    /// <summary>
    /// With 4 beats, "c4=la d4:2=mi -:0.5" gives notes at 0 and 1; the rest adds no note, but moves
    /// the place on to 3.5. Chords share the bar evenly, so two of them begin at 0 and 2.
    /// </summary>
    private static Bar ReadBar(string[] chords, string[] melody, int beats)
    {
        if (chords is ["-"])
            chords = [];
        List<Note> notes = [];
        var at = 0.0;
        foreach (var word in melody)
        {
            var (note, syllable) = Cut(word, '=');
            var (pitch, length) = Cut(note, ':');
            var duration = length.Length > 0 ? Number(length) : 1;
            if (pitch != "-")
                notes.Add(new(at, duration, Pitch(pitch), syllable));
            at += duration;
        }

        if (at > beats + 1e-6)
            throw new FormatException($"{at} beats in a bar of {beats}.");
        return new([.. chords.Select((chord, i) => ((double)i * beats / chords.Length, Chord(chord)))], [.. notes]);
    }

    private static ChordName Chord(string name)
    {
        var chord = ChordName.Parse(name);
        return ChordName.Roots.Contains(chord.Root) && ChordShapes.Types.Contains(chord.Type)
            ? chord : throw new FormatException($"No chord is called {name}.");
    }

    /// <summary>
    /// c4 gives 12 * 5 + 0 = 60, and a#4 gives 60 + 9 + 1 = 70. Letters are lower case, and the
    /// octave is the one digit at the end.
    /// </summary>
    private static int Pitch(string name) =>
        12 * (name[^1] - '0' + 1) + Steps[name[0] - 'a'] + (name[1] == '#' ? 1 : 0);

    private static (string Before, string After) Cut(string word, char mark) =>
        word.Split(mark, 2) is [var before, var after] ? (before, after) : (word, "");

    private static string[] Words(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    private static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
}
