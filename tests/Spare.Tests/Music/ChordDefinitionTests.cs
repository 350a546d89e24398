/*
 * Checks the splitting of chord names and the reading of MusicXML scores. Document and Words wrap
 * short fragments into the XML that the readers expect, so each test shows only the elements it is
 * about. One test runs the same measure through MusicXmlReader and MusicXmlParser and expects
 * equal results; another uses the reader for a score with several parts. Results are compared as
 * tuples of the domain objects' properties.
 */
using MusicXml;
using MusicXml.Domain;
using Orvo.Music.Chord;

namespace Spare.Tests;

public sealed class ChordDefinitionTests
{
    /// <summary>
    /// The document type names a host that cannot be resolved, so reading succeeds only if the
    /// external definition is not required. The negative width must not stop the reading either.
    /// </summary>
    private static string Document(string measure) =>
        $"""
        <!DOCTYPE score-partwise SYSTEM "https://nowhere.invalid/partwise.dtd">
        <score-partwise><part-list><score-part id="P1"><part-name>Ukulele</part-name></score-part></part-list>
        <part id="P1"><measure width="-3">{measure}</measure></part></score-partwise>
        """;

    private static string Words(string text) =>
        $"<direction><direction-type><words>{text}</words></direction-type></direction>";

    [Theory]
    [InlineData("Am7", "A", "m7", true)]
    [InlineData("F#m", "F#", "m", true)]
    [InlineData("Ebmaj7", "Eb", "maj7", false)]
    [InlineData("Cdim", "C", "dim", false)]
    [InlineData("C7b9", "C7", "b9", false)]
    public void SplitsChordNames(string chord, string root, string type, bool isMinor) =>
        Assert.Equal((root, type, isMinor),
            (ChordDefinition.BaseNoteForChord(chord), ChordDefinition.TypeForChord(chord),
            ChordDefinition.IsMinor(chord)));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ReadsNotesAndMeasures(bool isInOneGo)
    {
        // Both methods have the same signature, so the assertions below hold for either without a
        // branch.
        Func<string, Score> read = isInOneGo ? MusicXmlReader.GetScoreFromXml : MusicXmlParser.GetScoreFromXml;
        var measure = read(Document(
            """
            <attributes><divisions>4</divisions><key><fifths>-1</fifths></key>
            <time symbol="cut"><beats>2</beats><beat-type>2</beat-type></time></attributes>
            <direction><sound tempo="90"/></direction>
            <note><pitch><step>B</step><alter>-1</alter><octave>4</octave></pitch>
            <duration> 6 </duration><notations><tied type="stop"/>
            <tied type="start"/></notations><lyric><syllabic>begin</syllabic><text>eve</text></lyric></note>
            <note><rest/></note><backup><duration>8</duration></backup>
            """)).Parts[0].Measures[0];
        // The tempo comes from the sound element inside a direction, not from the attributes.
        Assert.Equal((90, 4, -1, 2, TimeSymbol.Cut),
            (measure.Tempo, measure.Attributes?.Divisions, measure.Attributes?.Key?.Fifths,
            measure.Attributes?.Time?.Beats, measure.Attributes?.Time?.Symbol));
        // Attributes and the direction do not become elements of the measure, so the first note
        // has index 0.
        Assert.Equal([MeasureElementType.Note, MeasureElementType.Note, MeasureElementType.Backup],
            measure.MeasureElements.Select(static e => e.Type));
        var note = Assert.IsType<Note>(measure.MeasureElements[0].Element);
        // The spaces around the duration are ignored, and a tie that both stops and starts is read
        // as Continue.
        Assert.Equal((6, 'B', -1, 4, Note.TieType.Continue),
            (note.Duration, note.Pitch?.Step, note.Pitch?.Alter, note.Pitch?.Octave, note.Tie));
        Assert.Equal((Syllabic.Begin, "eve"), (note.Lyric?.Syllabic, note.Lyric?.Text));
        // A rest without a duration element gets -1, which sets it apart from a duration of 0.
        Assert.True(Assert.IsType<Note>(measure.MeasureElements[1].Element) is
        {
            IsRest: true, Pitch: null,
            Duration: -1
        });
    }

    [Fact]
    public void ReadsInstrumentsAndDirectionsOfEachPart()
    {
        // Part A is declared without content, and the last part has an id that the part list does
        // not know.
        var score = MusicXmlReader.GetScoreFromXml(
            $"""
            <score-partwise><movement-title>Two</movement-title><part-list>
            <score-part id="A"><score-instrument id="I"><instrument-name>Uke</instrument-name></score-instrument>
            <midi-instrument id="I"><midi-program>25</midi-program></midi-instrument></score-part>
            <score-part id="B"><part-name>Bass</part-name></score-part></part-list>
            <part id="B"><measure width="12.5">{Words("tuning = 1 2")}{Words("tuning = 60 67")}{Words("strum = 8-1")}
            <harmony><root><root-step>A</root-step></root><kind text="m-2">minor</kind><bass><bass-step>E</bass-step>
            </bass><frame><frame-strings>2</frame-strings><frame-note><string>1</string><fret>3</fret></frame-note>
            </frame></harmony></measure><measure/></part>
            <part id="nobody's"><measure/></part></score-partwise>
            """);
        // The program is found through the id "I" that both instrument elements share. Part B
        // declares no instrument and gets an empty list.
        Assert.Equal(("Two", 25, 0), (score.MovementTitle, Assert.Single(score.Parts[0].Instruments).Program,
            score.Parts[1].Instruments.Count));
        // The result comes from the second tuning text, with its numbers in reverse order.
        Assert.Equal([67, 60], score.Tuning ?? []);
        // Parts follow the order of the part list. A stays without measures, B has two, and the
        // measure of the unknown part is left out.
        Assert.Equal([0, 2], score.Parts.Select(static part => part.Measures.Count));
        var measure = score.Parts[1].Measures[0];
        Assert.Equal((12.5m, "8-1"), (measure.Width, measure.Strum));
        var harmony = Assert.IsType<Harmony>(Assert.Single(measure.MeasureElements).Element);
        // The chord name joins the root "A" with the text attribute "m-2", while Kind holds the
        // element's content, "minor". The bass note does not enter the name, and a missing offset
        // stays null.
        Assert.Equal(("Am-2", "minor", null, 2, 3),
            (harmony.Chord, harmony.Kind, harmony.Offset, harmony.Frame.StringCount, harmony.Frame.Notes[0].Fret));
    }
}
