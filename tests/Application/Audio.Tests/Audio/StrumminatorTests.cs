/*
 * Checks the loop that Strumminator mixes from chord samples and metronome clicks. Create shows a
 * strumminator with clips of a single non-zero sample, GenerateStrumming gets a pattern, and
 * ReadLoop plays the loop and prints its length and its non-zero samples. As each clip has its own
 * height, the sum at an index tells which clips were mixed there and at what level. The source in
 * _source is shared by the strumminator and ReadLoop.
 */
using Modules.Audio;
using Modules.Audio.Strumming;
using Orvo.Music.Strum;
using Tirro.Model;

namespace Audio.Tests;

public sealed class StrumminatorTests : StageTest
{
    /// <summary>
    /// At 1000 samples per second, an index in the loop is also a time in milliseconds.
    /// </summary>
    private const int Rate = 1000;

    private readonly SoundSource _source = new();

    /// <summary>
    /// The nine zeros give the clip some length without showing up in ReadLoop.
    /// </summary>
    private static SoundClip Tick(float height) => new([height, .. new float[9]], 1, Rate);

    private Strumminator Create(params string[] chords) => Create(takesTurns: false, chords);

    private Strumminator Create(bool takesTurns, string[] chords)
    {
        // Each chord has three clips in the order down, up, muted: the first chord has heights 1,
        // 2 and 3, the second 4, 5 and 6. The metronome's heights are in the hundreds, so that the
        // two parts of a sum can be told apart.
        Strumminator strumminator = new()
        {
            Aud = _source, AlternatesChords = takesTurns, SampleRate = Rate, SamplesPerChord = 3,
            ChordsList = [.. chords],
            Clips = [.. chords.SelectMany((_, i) => new[] { Tick(3 * i + 1), Tick(3 * i + 2), Tick(3 * i + 3) })],
            MetronomeSamples = [Tick(100), Tick(200), Tick(300)],
        };
        Show(new SceneObject("Strumming") { _source, strumminator });
        strumminator.Init();
        return strumminator;
    }

    /// <summary>
    /// Each stroke has the level 0.5, which halves the height of its clip.
    /// </summary>
    private static StrummingPattern Pattern(int beats, params StrokeType[] strokes) =>
        new(strokes.Select(static type => new Stroke(type, 0.5f)), beats, "Try");

    /// <summary>Describes the parts of the loop that aren't silent, with their level.</summary>
    private string ReadLoop()
    {
        // Play comes first, so that the source holds the loop for the latest pattern and tempo.
        Host.Stage.Scenes.Find<Strumminator>()!.Play();
        var clip = _source.Clip ?? throw new InvalidOperationException("There is no loop.");
        var samples = new float[clip.Frames];
        clip.Read(samples, 0);
        var clicks = samples.Index().Where(static sample => sample.Item != 0);
        return $"{clip.Frames}: " + string.Join(' ', clicks.Select(static sample => $"{sample.Index}={sample.Item}"));
    }

    [Fact]
    public void StrokesUseTheFirstChordOfTheSongThatHasSamples()
    {
        var strumminator = Create("C", "G7");
        // F has no clips, so G7 is taken, with heights 4, 5 and 6. At half level they add 2, 2.5
        // and 3 to the clicks: 100 + 2 = 102, 300 + 2.5 = 302.5 and 300 + 3 = 303. The silent
        // stroke leaves 300.
        strumminator.GenerateStrumming(
            120, "strum-8-1",
            Pattern(4, StrokeType.Downstroke, StrokeType.None, StrokeType.Upstroke, StrokeType.Muted),
            ["F", "G7", "C"]);
        Assert.Equal("G7", strumminator.SelectedChordName);
        Assert.Equal("2000: 0=102 500=300 1000=302.5 1500=303", ReadLoop());
        // ChangeTempo leaves the loop at 2000 samples for a factor of 2, while the unclamped
        // method halves it. A factor of 0 changes nothing.
        strumminator.ChangeTempo(2);
        Assert.StartsWith("2000:", ReadLoop());
        strumminator.ChangeTempoUnclamped(2);
        Assert.StartsWith("1000:", ReadLoop());
        strumminator.ChangeTempo(0);
        Assert.StartsWith("1000:", ReadLoop());
    }

    [Fact]
    public void AlternatingChordsGetOneRoundEach()
    {
        var strumminator = Create(takesTurns: true, ["C", "G7"]);
        // F is dropped and the repeated G7 stays, which gives three rounds of one beat. Each round
        // starts with the accent: 100 + 4 / 2 = 102 for G7 and 100 + 1 / 2 = 100.5 for C.
        strumminator.GenerateStrumming(60, "", Pattern(1, StrokeType.Downstroke), ["G7", "F", "C", "G7"]);
        Assert.Equal(["G7", "C", "G7"], strumminator.PlayedChords);
        Assert.Equal("3000: 0=102 1000=100.5 2000=102", ReadLoop());
        // 1.5 lies in the second round, which lasts from 1 to 2 seconds.
        Assert.Equal(1, strumminator.ChordIndexAt(1.5f));
    }

    [Theory]
    [InlineData("3/4", "strum-8-1", 120, "0=100 500=300 1000=300")]
    [InlineData("6/8", "strum-8-1", 120, "0=100 500=300 1000=300 1500=200 2000=300 2500=300")]
    [InlineData("4/4", "strum-3-1", 120, "0=100 500=300 1000=300")]
    [InlineData("4/4", "strum-8-2", 60, "0=100 500=300 1000=300 1500=300 2000=100 2500=300 3000=300 3500=300")]
    public void TheMetronomeFollowsTheTimeSignature(string metre, string strum, float tempo, string clicks)
    {
        // The six strokes are silent, so only the metronome is left in the loop. In the third case
        // the strum's name leads to three clicks despite the 4/4 metre. The length isn't compared.
        Create("C").GenerateStrumming(
            new SongAttributes { TimeSignature = new(metre), Strum = strum, Tempo = tempo },
            Pattern(6, [.. Enumerable.Repeat(StrokeType.None, 6)]), ["C"]);
        Assert.EndsWith(": " + clicks, ReadLoop());
    }

    [Fact]
    public void MissingChordsLeaveClicksOrTheMetronomeAlone()
    {
        // Without any chord the strokes become clicks: beside the metronome's 100 and 300, the
        // downstroke adds 100 and the upstroke 200.
        Create().GenerateStrumming(60, "", Pattern(2, StrokeType.Downstroke, StrokeType.Upstroke), []);
        Assert.Equal("2000: 0=200 1000=500", ReadLoop());
        // Here there are clips, but none for F. The strokes are left out with a log entry and the
        // metronome plays alone.
        Create("C").GenerateStrumming(60, "", Pattern(4, [.. Enumerable.Repeat(StrokeType.Upstroke, 4)]), ["F"]);
        Assert.Equal("4000: 0=100 1000=300 2000=300 3000=300", ReadLoop());
        Assert.Contains(Host.Log, static line => line.Text.Contains("no sample for a stroke"));
    }

    [Fact]
    public void LoadsTheStrokesOfEachChordInOrder()
    {
        PackagedSounds.RegisterStrokes(Host.Stage.Assets);
        var strumminator = Create();
        var loaded = strumminator.LoadChordsClips(["G7", "C"], ["strums/G7", "strums/C"]);
        Host.WaitUntil(() => loaded.IsResolved);
        Assert.Equal(["G7", "C"], strumminator.ChordsList);
        // The order matters, because a stroke's clip is found by its place among the three of its
        // chord.
        Assert.Equal(
            ["strums/G7-down", "strums/G7-up", "strums/G7-muted", "strums/C-down", "strums/C-up", "strums/C-muted"],
            strumminator.Clips.Select(static clip => clip.Name));
        Assert.All(
            strumminator.Clips,
            static clip => Assert.Equal((44100, 1, true), (clip.Rate, clip.Channels, clip.Duration >= 2)));
    }
}
