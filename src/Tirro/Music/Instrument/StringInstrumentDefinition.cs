/*
 * Turns a MusicXML chord score into tables that give the fret, finger and pitch for a chord and a
 * string. Begin runs Init in a task and forwards it to BeginPromise; Init can also be called
 * directly. Before Init has finished, there are no strings or chords, and a chord lookup throws.
 * Init builds its results in local variables and assigns the fields at the end, so a text that
 * can't be read leaves the earlier tables as they were.
 */
using MusicXml;
using MusicXml.Domain;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Music.Instrument;

/// <summary>The chords of an instrument in a tuning: a fret and a finger for each string.</summary>
public sealed class StringInstrumentDefinition : BasicObject, IStringInstrumentDefinition
{
    private const int Muted = -1;

    /// <summary>
    /// Seven letters, each flat, natural and sharp, make 21 roots. Their spelling must equal Root +
    /// Alter of a Harmony, because Init finds the frames by that text.
    /// </summary>
    private static readonly string[] BaseNotes =
    [
        "Ab", "A", "A#", "Bb", "B", "B#", "Cb", "C", "C#", "Db", "D", "D#", "Eb", "E", "E#", "Fb", "F", "F#", "Gb",
        "G", "G#",
    ];

    private int[] _tuning = [];
    private List<string> _chords = [];
    private Dictionary<string, (int Fret, int Finger)[]> _diagrams = [];

    public Promise<StringInstrumentDefinition> BeginPromise { get; } = new();

    public IReadOnlyList<string> Chords => _chords;

    public int StringCount => _tuning.Length;

    public int MutedStringFretIndex => Muted;

    public int OpenStringFingerIndex => 0;

    /// <summary>Reads the chords from a MusicXML text on another thread, since there are hundreds.</summary>
    public Promise<StringInstrumentDefinition> Begin(string chordDefinition)
    {
        Task.Run(() =>
        {
            Init(chordDefinition);
            return this;
        }).ProcessTask().Forward(BeginPromise);
        return BeginPromise;
    }

    /// <exception cref="FormatException">The text names no tuning, or a diagram has more strings than the
    /// instrument.</exception>
    public void Init(string chordDefinition)
    {
        var score = MusicXmlParser.GetScoreFromXml(chordDefinition);
        var tuning = score.Tuning ?? throw new FormatException("The chord definition names no tuning.");
        List<string> types = [];
        Dictionary<(string Root, string Type), Harmony.ChordFrame> frames = [];
        foreach (var element in score.Parts.SelectMany(static part => part.Measures)
            .SelectMany(static measure => measure.MeasureElements))
        {
            if (element.Element is not Harmony harmony)
                continue;
            var type = harmony.Name ?? "";
            if (!types.Contains(type))
                types.Add(type);
            // A later diagram for the same root and type replaces the earlier one. Root "C", alter
            // "#" and name "m7" give the key ("C#", "m7").
            frames[(harmony.Root + harmony.Alter, type)] = harmony.Frame;
        }

        // Chords without a diagram are listed too, but have no notes.
        List<string> chords = [];
        Dictionary<string, (int, int)[]> diagrams = [];
        foreach (var (root, type) in BaseNotes.SelectMany(root => types.Select(type => (root, type))))
        {
            chords.Add(root + type);
            diagrams[root + type] = CreateDiagram(frames.GetValueOrDefault((root, type)), tuning.Length);
        }

        _tuning = tuning;
        _chords = chords;
        _diagrams = diagrams;
    }

    public int FretOnStringForChord(string chord, int stringIndex) => _diagrams[chord][stringIndex].Fret;

    public int FingerOnStringForChord(string chord, int stringIndex) => _diagrams[chord][stringIndex].Finger;

    /// <summary>
    /// Each fret adds a semitone: an open string of 60 held at fret 3 sounds 63. Callers must leave
    /// out muted strings first, as PitchesOf does, or -1 would give 59.
    /// </summary>
    public int PitchForFretOnString(int stringIndex, int fretIndex) => _tuning[stringIndex] + fretIndex;

    private static (int Fret, int Finger)[] CreateDiagram(Harmony.ChordFrame? frame, int strings)
    {
        var diagram = new (int Fret, int Finger)[strings];
        Array.Fill(diagram, (Muted, 0));
        foreach (var note in frame?.Notes ?? [])
        {
            if (note.String < 1 || note.String > strings)
                throw new FormatException($"A diagram has a string {note.String} of {strings}.");
            // String 1 of the diagram goes to index 0. Strings without a note keep the muted fret
            // from the fill above.
            diagram[note.String - 1] = (note.Fret, note.Fingering);
        }

        return diagram;
    }
}
