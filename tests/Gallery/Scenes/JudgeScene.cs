using Modules.Audio.Chords;
using Orvo.Music.Instrument;
using Spare;
using static Gallery.Parts;
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>Judges a chord that is played: the recognised notes, and how far they are from being accepted.</summary>
public static class JudgeScene
{
    private const float Width = 372;

    private static readonly string[] Chords = ["C", "Am", "F", "G7"];

    public static SceneObject Build()
    {
        Modules.Audio.Cairnel.Begin();
        StringInstrumentDefinition ukulele = new();
        ukulele.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "chords-standard.xml")));
        ChordAcceptanceEvaluator judge = new() { LowNoteLimit = 60, HighNoteLimit = 76 };
        var told = Kit.Label("", "Title 3");
        judge.OnAcceptChord.AddListener(() => told.Text = "That was it.");
        var (chordFill, noteFill) = (Fill(), Fill());
        SceneObject bars = new("Notes") { At(20, 330, Width, 260) };
        return new("Judge")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") }, judge,
            new ChordAnalysisDisplay
            {
                Evaluator = judge, DebugBarsView = bars, ChordFill = chordFill, NoteFill = noteFill,
                AnalyzerBar = () => Bar(bars, judge.HighNoteLimit - judge.LowNoteLimit),
            },
            Text("Judge", "Heading 2", 20, 24),
            Button("Listen", 80, () => Stage.Running.MicrophoneConsent.IsGiven ^= true),
            Segments.Build(Chords, 0, i => Expect(Chords[i]), At(20, 150, Width, 44)),
            new SceneObject("Told") { At(20, 214, Width, 30), told },
            Track("Chord", 260, chordFill), Track("Faintest note", 290, noteFill), bars,
        };

        void Expect(string chord)
        {
            told.Text = "Play " + chord;
            judge.SetTargetPitches(Enumerable.Range(0, ukulele.StringCount).Select(
                s => ukulele.PitchForFretOnString(s, ukulele.FretOnStringForChord(chord, s))));
        }
    }

    private static RectNode Fill() => new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };

    private static SceneObject Track(string name, float y, RectNode fill) => new(name)
    {
        At(20, y, Width, 12), new RoundedImage { Radius = 6, Colour = Theme.Colour("bar-track") },
        new SceneObject("Filled") { fill, new RoundedImage { Radius = 6, Colour = Theme.Colour("accent1") } },
    };

    private static SceneObject Bar(SceneObject bars, int count) => new("Note")
    {
        new RectNode
        {
            AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = Vector2.Zero,
            SizeDelta = new(Width / count - 2, 0),
            Position = new(bars.Children.Count * Width / count, 0),
        },
        new RoundedImage { Radius = 2 },
    };
}
