using System.Text.Json.Nodes;
using Support.Measures;
using ContentBuilder.Chords;
using ContentBuilder.Songs;

namespace ContentBuilder.Tests;

public sealed class SongTests
{
    private const string Facts = "id: 7\ntitle: Try\nwriters: We\ntempo: 120\nmetre: 4/4\nstrum: 8-1\ntags: A\n- |\n";

    private static readonly SongBook Book = new(Path.Combine(AppContext.BaseDirectory, "content"));

    public static TheoryData<int> Songs => [.. Book.Scores.Select(static score => score.Id)];

    [Fact]
    public void Words_stand_in_their_bars_with_the_chords()
    {
        var score = ScoreReader.Read(Facts + "C G7 | c5=no- c5=bo- d5=dy's - \nF | -:2 c5=hap- e5\nC | c5:2=py d5=day",
            "try");
        var document = StructureDocument.Write(score);
        Assert.Equal("[0,2,4,6,8,10]", document["clock"]?.ToJsonString());
        Assert.Equal(
            [
                "countIn", "chord 0 C", "chord 0.5 G7", "lyric 0 0.75 1 nobody's", "chord 0 F", "lyric 0.5 0.5 2 hap",
                "chord 0 C",
                "lyric 0 0.5 2 py", "lyric 0.5 0.25 3 day",
            ],
            Assert.IsType<JsonArray>(document["bars"])
                .SelectMany(static bar => Assert.IsType<JsonArray>(bar?["events"]))
                .Select(static e => string.Join(' ', Assert.IsType<JsonObject>(e).Select(static m => m.Value))));
    }

    [Theory]
    [InlineData("H |", "try, line 9: ")]
    [InlineData("C | c5:5=long", "try, line 9: 5 beats in a bar of 4.")]
    [InlineData("C | x5", "try, line 9: ")]
    [InlineData("what", "try, line 9: Neither a fact nor a bar.")]
    public void A_mistake_in_a_score_is_found_by_its_line(string line, string message) =>
        Assert.StartsWith(message, Assert.Throws<FormatException>(() => ScoreReader.Read(Facts + line, "try")).Message);

    /// What the learner has to play is what the recording plays, in the bars where the document has it.
    [Theory, MemberData(nameof(Songs))]
    public void The_chords_of_a_recording_are_heard_in_their_bars(int id)
    {
        const double speed = 0.85;
        var score = Book.Scores.Single(score => score.Id == id);
        var recording = Book.BandFor(score, speed).Play("PracticeFull");
        Assert.InRange(recording[0].Length / (double)Track.Rate, Rendering.Margin + score.End / speed,
            (score.End + 2) / speed);
        float[] heard = [.. recording[0].Zip(recording[1], static (left, right) => (left + right) / 2)];
        for (var bar = 1; bar < 12; bar++)
        {
            double Second(double at) => Rendering.Margin + at / speed;
            var sound = heard[(int)(Second(score.Second(bar)) * Track.Rate)
                ..(int)(Second(score.Second(bar + 1)) * Track.Rate)];
            var chord = score.Bars[bar].Chords[0].Name;
            Assert.True(new ChordJudge(sound, 60, 76).Accepts(Tuning.Standard.Notes(chord)) < 1,
                $"{chord} in bar {bar}");
        }
    }
}
