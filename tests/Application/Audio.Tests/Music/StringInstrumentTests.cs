/*
 * Builds small MusicXML documents from the helpers Document, Words and Diagram and checks the
 * tuning, frets and chord names read from them. StringInstrumentDefinition takes its tuning from
 * the words and its frets from the chord diagrams; the last test uses the MusicXML parser
 * directly.
 */
using MusicXml;
using MusicXml.Domain;
using Orvo.Music.Instrument;

namespace Audio.Tests;

public sealed class StringInstrumentTests
{
    /// <summary>
    /// The document type points to a host that doesn't exist, so parsing must work without fetching
    /// it.
    /// </summary>
    private static string Document(string measure) =>
        $"""
        <!DOCTYPE score-partwise SYSTEM "https://nowhere.invalid/partwise.dtd">
        <score-partwise><part-list><score-part id="P1"><part-name>Ukulele</part-name></score-part></part-list>
        <part id="P1"><measure width="-3">{measure}</measure></part></score-partwise>
        """;

    private static string Words(string text) =>
        $"<direction><direction-type><words>{text}</words></direction-type></direction>";

    private static string Diagram(string root, string type, params (int String, int Fret)[] notes) =>
        $"""<harmony><root><root-step>{root}</root-step></root><kind text="{type}"/><frame>"""
        + string.Concat(
            notes.Select(static n => $"<frame-note><string>{n.String}</string><fret>{n.Fret}</fret></frame-note>"))
        + "</frame></harmony>";

    [Fact]
    public void AChordWithoutADiagramHasNoFrets()
    {
        StringInstrumentDefinition instrument = new();
        instrument.Init(
            Document(Words("TUNING = 67 x 60") + Diagram("C", "", (1, 3), (2, 0)) + Diagram("A", "m", (2, 2))));
        // The last pitch in the tuning belongs to string 0, and the "x" is passed over. String 1
        // is open at 67, so its second fret gives 69.
        Assert.Equal((2, 60, 69),
            (instrument.StringCount, instrument.PitchForFretOnString(0, 0), instrument.PitchForFretOnString(1, 2)));
        Assert.Equal(["Ab", "Abm", "A", "Am", "A#", "A#m"], instrument.Chords.Take(6));
        // Seven letters, each flat, natural and sharp, in major and minor, make 42 chords, listed
        // whether or not they have a diagram.
        Assert.Equal(42, instrument.Chords.Count);
        Assert.Equal((3, 0), (instrument.FretOnStringForChord("C", 0), instrument.FretOnStringForChord("C", 1)));
        // Diagrams count strings from 1 and the instrument from 0. The Am diagram has a note on
        // its string 2 alone, so string 0 has no fret and gives -1.
        Assert.Equal((-1, 2), (instrument.FretOnStringForChord("Am", 0), instrument.FretOnStringForChord("Am", 1)));
        Assert.Equal(-1, instrument.FretOnStringForChord("Bbm", 0));
    }

    [Theory]
    [InlineData("")]
    [InlineData("<harmony><offset>soon</offset></harmony>")]
    public void RejectsAnInvalidDocument(string measure) =>
        Assert.Throws<FormatException>(() => new StringInstrumentDefinition().Init(Document(measure)));

    /// <summary>
    /// The tuning names one string, so the diagram's string 2 doesn't exist.
    /// </summary>
    [Fact]
    public void RejectsAFretOnAMissingString() => Assert.Throws<FormatException>(
        () => new StringInstrumentDefinition().Init(Document(Words("tuning = 60") + Diagram("C", "", (2, 0)))));

    /// <summary>
    /// An alteration of -1 is written as b and 1 as #. In "m-2-x" the bass goes between the "m" and
    /// the "-2", and the "-x" is dropped.
    /// </summary>
    [Theory]
    [InlineData("""<root><root-step>C</root-step></root><kind text="m"/>""", "Cm")]
    [InlineData("""<root><root-step>B</root-step><root-alter>-1</root-alter></root><kind text="7"/>""", "Bb7")]
    [InlineData("""<root><root-step>F</root-step><root-alter>1</root-alter></root><kind text=""/>""", "F#")]
    [InlineData(
        """<root><root-step>A</root-step></root><kind text="m-2-x"/><bass><bass-step>E</bass-step></bass>""", "Am/E-2")]
    [InlineData(
        """
        <root><root-step>C</root-step></root><kind text="7"/>
        <degree><degree-value>9</degree-value><degree-alter>-1</degree-alter><degree-type>alter</degree-type></degree>
        """, "C7b9")]
    [InlineData(
        """
        <root><root-step>C</root-step></root><kind/>
        <degree><degree-value>9</degree-value><degree-type>add</degree-type></degree>
        """, "Cadd9")]
    public void ReadsTheNameOfAChord(string harmony, string name)
    {
        var measure = MusicXmlParser.GetScoreFromXml(Document($"<harmony>{harmony}</harmony>")).Parts[0].Measures[0];
        Assert.Equal(name, Assert.IsType<Harmony>(Assert.Single(measure.MeasureElements).Element).Chord);
        // The document gives a width of -3, which is read as -1.
        Assert.Equal(-1, measure.Width);
    }
}
