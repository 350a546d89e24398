/*
 * Parses the text of a song into a Score, from top to bottom. Read makes a reader for one song,
 * gives each line to ReadLine and, after the last, has Score check the whole and build the result.
 * ReadLine stores a fact in _facts or adds a bar to _bars, and ReadBar takes metre, strum,
 * picking, band and dynamics from the facts as they stand at that moment. So these must stand
 * above the bars they are for, while facts of the whole song may stand anywhere. A FormatException
 * leaves Read with the song's name, and with the line if one is at fault.
 */
using System.Globalization;
using ContentBuilder.Chords;
using ContentBuilder.Playing;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>The genres and strumming patterns that songs can name.</summary>
internal sealed record SongWords(IReadOnlyCollection<string> Genres, IReadOnlyCollection<string> Strums);

/// <summary>Reads a song. content/songs/README.md describes the format.</summary>
internal sealed class ScoreReader
{
    private const string Copyright = "copyright";

    /// <summary>Stands in place of a syllable, or of all syllables of a bar, in a tune without words.</summary>
    public const string Hummed = "\u266a";

    /// <summary>Stands in place of a chord where the one before it goes on.</summary>
    private const string Same = ".";

    /// <summary>The half tones of the notes A to G above C.</summary>
    private static readonly int[] Steps = [9, 11, 0, 2, 4, 5, 7];

    /// <summary>The names of all facts. From "metre" on, they apply to the bars below their line.</summary>
    private static readonly string[] Names =
    [
        "id", "title", "artist", "voice", "writers", Copyright, "new", "withdrawn", "tempo", "room", "tags",
        "metre", "strum", "picking", "band", "dynamics",
    ];

    /// <summary>
    /// A string's index here is its number in a bar's Picked.
    /// </summary>
    private static readonly List<string> Strings = ["G", "C", "E", "A"];

    private static readonly Dictionary<string, double> Dynamics = new()
    {
        ["soft"] = 0.72, ["medium"] = 1, ["loud"] = 1.25,
    };

    private readonly SongWords _words;
    /// <summary>
    /// A later line of the same name replaces the value, for the bars below it and for the song as
    /// a whole.
    /// </summary>
    private readonly Dictionary<string, string> _facts = [];
    private readonly List<Bar> _bars = [];

    private ScoreReader(SongWords words) => _words = words;

    public static Score Read(string text, string name, SongWords words)
    {
        ScoreReader reader = new(words);
        var lines = text.ReplaceLineEndings("\n").Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            try
            {
                reader.ReadLine(lines[i].Trim());
            }
            catch (FormatException error)
            {
                throw new FormatException($"{name}, line {i + 1}: {error.Message}", error);
            }
        }

        try
        {
            return reader.Score();
        }
        catch (FormatException error)
        {
            throw new FormatException($"{name}: {error.Message}", error);
        }
    }

    private void ReadLine(string line)
    {
        // Rows that begin with '[' are skipped like empty ones, even with a '|' in them.
        if (line.Length == 0 || line[0] == '[')
            return;
        // The parts are chords, melody and syllables. The last may be missing, and then words is
        // empty.
        if (line.Split('|') is [var chords, var melody, .. var words])
        {
            _bars.Add(ReadBar(Words(chords), Words(melody), Words(string.Concat(words))));
        }
        else if (line.Split(": ", 2) is [var name, var value] && Names.Contains(name.Split(' ')[0]))
        {
            _facts[name] = Checked(name, value.Trim());
        }
        else
        {
            throw new FormatException("Neither a bar, which has a '|', nor a fact, which has ': ' after its name. "
                + $"Facts are {string.Join(", ", Names)}.");
        }
    }

    /// <summary>Checks the value of a fact while its line is known, so that the error can name it.</summary>
    private string Checked(string name, string value)
    {
        // A case whose 'when' doesn't hold is passed over, and the value is returned at the end as
        // it was written.
        switch (name)
        {
            case "id" when !int.TryParse(value, CultureInfo.InvariantCulture, out _):
                throw new FormatException($"'{value}' is no whole number.");
            case "tempo" when Number(value) is < 20 or > 400:
                throw new FormatException("A tempo is so many beats a minute, from 20 to 400.");
            case "tags" when !List(value).Any(_words.Genres.Contains):
                throw new FormatException($"One of the tags is a genre: {string.Join(", ", _words.Genres)}.");
            case "new" or "withdrawn" when value is not ("yes" or "no"):
                throw new FormatException($"'{name}' is yes or no, and not {value}.");
            case "metre":
                Metre.Parse(value);
                break;
            case "voice":
                return Known.Name(name, Tones.Voices.Keys, value);
            case "room":
                return Known.Name(name, Room.All.Keys, value);
            case "strum":
                return Known.Name(name, _words.Strums, value);
            case "dynamics":
                return Known.Name("loudness", Dynamics.Keys, value);
            case "band":
                foreach (var player in List(value))
                    Known.Name("musician", Musicians.All.Keys, player);
                break;
            case "picking" when Words(value).Any(static text => !Strings.Contains(text)):
                throw new FormatException($"Strings are picked by their names, such as G C E A, and not '{value}'.");
        }

        return value;
    }

    private Score Score()
    {
        if (_bars.Count < 3)
            throw new FormatException("A song has at least two bars after the one that counts in.");
        if (!_bars.Exists(static bar => bar.Notes.Any(static note => note.IsSung)))
        {
            throw new FormatException($"Nobody has the tune. Behind its notes stand their syllables, or {Hummed} in a "
                + "song without words.");
        }

        var id = int.Parse(Fact("id"), CultureInfo.InvariantCulture);
        // Others hold in their country only.
        _ = Fact(Copyright);
        return new(id, Fact("title"), Fact("artist"), Number(Fact("tempo")), List(Fact("tags")), [.. _bars])
        {
            Writers = Fact("writers"), Voice = Fact("voice"), IsNew = Is("new"), IsWithdrawn = Is("withdrawn"),
            Room = _facts.GetValueOrDefault("room", "parlour"),
            Copyrights =
            [
                .. _facts.Where(static fact => fact.Key.StartsWith(Copyright, StringComparison.Ordinal))
                    .Select(static fact => (fact.Key == Copyright ? "default" : fact.Key[(Copyright.Length + 1)..],
                        fact.Value)),
            ],
        };
    }

    private string Fact(string name) =>
        _facts.GetValueOrDefault(name) ?? throw new FormatException($"The line '{name}: …' is missing.");

    private bool Is(string name) => _facts.GetValueOrDefault(name) == "yes";

    private Bar ReadBar(string[] chords, string[] melody, string[] words)
    {
        var metre = Metre.Parse(Fact("metre"));
        if (chords is ["-"])
            chords = [];
        // No chords and being first must go together: a later bar without chords fails, and so
        // does a first bar with some.
        if (chords.Length == 0 != (_bars.Count == 0))
            throw new FormatException("The first bar, which counts in, has no chords, and all others do.");
        if (chords is [Same, ..])
            throw new FormatException("Each bar begins with a chord of its own.");
        // A lone ♪ is spread over the notes, rests left out, so that the count below comes out
        // right.
        if (words is [Hummed])
            words = [.. melody.Where(static note => note[0] != '-').Select(static _ => Hummed)];
        List<Note> notes = [];
        var at = 0.0;
        foreach (var note in melody)
        {
            // c5:0.5 is half a beat of c5, c5 alone lasts one beat, and -:2 is a rest of two.
            var (pitch, length) = note.Split(':', 2) is [var before, var after] ? (before, Number(after)) : (note, 1);
            // A rest moves the time on but takes no syllable, as notes.Count is the index of the
            // next note among the words. In a bar without words, each note gets '.'.
            if (pitch != "-")
                notes.Add(new(at, length, Pitch(pitch), words.ElementAtOrDefault(notes.Count) ?? "."));
            at += length;
        }

        // The margin allows for rounding when fractions such as 0.1 are added up. A bar may be
        // shorter than its metre.
        if (at > metre.Beats + 1e-6)
            throw new FormatException($"{at} beats in a bar of {metre.Beats}.");
        if (words.Length > 0 && words.Length != notes.Count)
            throw new FormatException($"{words.Length} syllables for {notes.Count} notes.");
        // Chords share the bar evenly, and a '.' keeps its share without being listed: in four
        // beats, 'C . G .' puts C at 0 and G at beat 2.
        return new(metre,
            [
                .. chords.Index().Where(static chord => chord.Item != Same)
                    .Select(chord => ((double)chord.Index * metre.Beats / chords.Length, Chord(chord.Item))),
            ], [.. notes])
        {
            Strum = Fact("strum"), Band = List(_facts.GetValueOrDefault("band", "")),
            Picked = [.. Words(_facts.GetValueOrDefault("picking", "")).Select(static name => Strings.IndexOf(name))],
            Loudness = Dynamics[_facts.GetValueOrDefault("dynamics", "medium")],
        };
    }

    private static string[] List(string value) =>
        value.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    private static ChordName Chord(string name)
    {
        var chord = ChordName.Parse(name);
        return ChordName.Roots.Contains(chord.Root) && ChordShapes.Types.Contains(chord.Type)
            ? chord : throw new FormatException($"No chord is called {name}. There are roots, such as C, F# or Bb, "
                + $"alone or before {string.Join(", ", ChordShapes.Types.Where(static type => type.Length > 0))}.");
    }

    /// <summary>
    /// Octaves begin at C, and c4 is 60: 12 * (4 + 1) + 0. For f#4 it is 60 + 5 + 1 = 66. Capitals
    /// and flats are refused.
    /// </summary>
    private static int Pitch(string name) =>
        name is [>= 'a' and <= 'g', .. "" or "#", >= '0' and <= '9']
            ? 12 * (name[^1] - '0' + 1) + Steps[name[0] - 'a'] + (name[1] == '#' ? 1 : 0)
            : throw new FormatException($"{name} is no note, such as c5 or f#4.");

    /// <summary>
    /// A null separator splits at all white space, so columns may be aligned with blanks or tabs.
    /// </summary>
    private static string[] Words(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// The invariant culture reads 0.5 alike on all machines.
    /// </summary>
    private static double Number(string text) => double.TryParse(text, CultureInfo.InvariantCulture, out var number)
        ? number : throw new FormatException($"'{text}' is no number.");
}
