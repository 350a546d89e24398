using System.Globalization;
using ContentBuilder.Chords;
using ContentBuilder.Playing;
using ContentBuilder.Songs;

namespace ContentBuilder.Documents;

/// <summary>Reads songs as they are described in the folder of songs.</summary>
internal sealed class ScoreReader
{
    private const string Copyright = "copyright";

    /// <summary>From A to G, above C.</summary>
    private static readonly int[] Steps = [9, 11, 0, 2, 4, 5, 7];

    /// <summary>The last ones hold for all bars from their line on.</summary>
    private static readonly string[] Names =
    [
        "id", "title", "artist", "voice", "writers", Copyright, "new", "withdrawn", "tempo", "room", "tags",
        "metre", "strum", "picking", "band", "dynamics",
    ];

    private static readonly Dictionary<string, double> Dynamics = new()
    {
        ["soft"] = 0.72, ["medium"] = 1, ["loud"] = 1.25,
    };

    private readonly Dictionary<string, string> _facts = [];
    private readonly List<Bar> _bars = [];

    private ScoreReader()
    {
    }

    public static Score Read(string text, string name)
    {
        ScoreReader reader = new();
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
        if (line.Length == 0 || line[0] == '[')
            return;
        if (line.Split('|') is [var chords, var melody, .. var words])
            _bars.Add(ReadBar(Words(chords), Words(melody), Words(string.Concat(words))));
        else if (line.Split(": ", 2) is [var name, var value] && Names.Contains(name.Split(' ')[0]))
            _facts[name] = value;
        else
            throw new FormatException("Neither a fact nor a bar.");
    }

    private Score Score()
    {
        if (_bars.Count < 3 || _bars[0].Chords.Length > 0 || _bars.Skip(1).Any(static bar => bar.Chords.Length == 0))
            throw new FormatException("Only the first bar, which counts in, has no chords.");
        var tags = Fact("tags").Split(", ");
        return new(int.Parse(Fact("id")), Fact("title"), Fact("artist"), Number(Fact("tempo")), tags, [.. _bars])
        {
            Writers = Fact("writers"), Voice = Known(Tones.Voices.Keys, Fact("voice")), IsNew = Is("new"),
            IsWithdrawn = Is("withdrawn"),
            Room = _facts.GetValueOrDefault("room", "parlour") is var room && Room.All.ContainsKey(room) ? room
                : throw new FormatException($"Nobody has a {room} to play in."),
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

    private bool Is(string name) => _facts.GetValueOrDefault(name, "no") switch
    {
        "yes" => true,
        "no" => false,
        var other => throw new FormatException($"'{name}' is yes or no, and not {other}."),
    };

    private Bar ReadBar(string[] chords, string[] melody, string[] words)
    {
        var metre = Metre.Parse(Fact("metre"));
        if (chords is ["-"])
            chords = [];
        List<Note> notes = [];
        var at = 0.0;
        foreach (var note in melody)
        {
            var (pitch, length) = note.Split(':', 2) is [var before, var after] ? (before, Number(after)) : (note, 1);
            if (pitch != "-")
                notes.Add(new(at, length, Pitch(pitch), words.ElementAtOrDefault(notes.Count) ?? "."));
            at += length;
        }

        if (at > metre.Beats + 1e-6)
            throw new FormatException($"{at} beats in a bar of {metre.Beats}.");
        if (words.Length > 0 && words.Length != notes.Count)
            throw new FormatException($"{words.Length} syllables for {notes.Count} notes.");
        return new(metre,
            [.. chords.Select((chord, i) => ((double)i * metre.Beats / chords.Length, Chord(chord)))], [.. notes])
        {
            Strum = Fact("strum"), Picked = [.. List("picking", ' ').Select(String)],
            Band = [.. List("band", ',').Select(static name => Known(Musicians.All.Keys, name))],
            Loudness = _facts.GetValueOrDefault("dynamics", "medium") is var name
                && Dynamics.TryGetValue(name, out var loudness)
                ? loudness
                : throw new FormatException($"Nobody plays {name}, only {string.Join(", ", Dynamics.Keys)}."),
        };
    }

    private string[] List(string name, char between) => _facts.GetValueOrDefault(name, "")
        .Split(between, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    private static string Known(IEnumerable<string> names, string name) =>
        names.Contains(name) ? name : throw new FormatException($"Nobody plays the {name}.");

    private static ChordName Chord(string name)
    {
        var chord = ChordName.Parse(name);
        return ChordName.Roots.Contains(chord.Root) && ChordShapes.Types.Contains(chord.Type)
            ? chord : throw new FormatException($"No chord is called {name}.");
    }

    private static int Pitch(string name) =>
        name is [>= 'a' and <= 'g', .. "" or "#", >= '0' and <= '9']
            ? 12 * (name[^1] - '0' + 1) + Steps[name[0] - 'a'] + (name[1] == '#' ? 1 : 0)
            : throw new FormatException($"{name} is no note, such as c5 or f#4.");

    private static int String(string name) => "GCEA".IndexOf(name, StringComparison.Ordinal) is var index and >= 0
        ? index : throw new FormatException($"No string is called {name}.");

    private static string[] Words(string text) => text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    private static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
}
