/*
 * Reads songs from short texts with ScoreReader and checks the documents written from the scores,
 * the messages for mistakes, and which changes call for a new recording. Most tests append their
 * bars to Facts and read the result with Words, so neither depends on the packaged songs. Only the
 * last test goes through SongBook, which needs a folder on disk.
 */
using System.Text.Json.Nodes;
using ContentBuilder.Documents;

namespace ContentBuilder.Tests;

public sealed class SongTests
{
    private const string Facts =
        "id: 7\ntitle: Try\nartist: Us\nvoice: flute\nwriters: We\ntempo: 120\nmetre: 4/4\nstrum: 8-1\n"
        + "copyright: We\ntags: Pop\n- |\n";

    /// <summary>
    /// The genres come first, then the strums. The messages for an unknown strum and a missing
    /// genre list exactly these.
    /// </summary>
    private static readonly SongWords Words = new(["Pop", "Rock"], ["8-1", "8-2"]);

    [Fact]
    public void WritesChordsAndLyricsOfEachBar()
    {
        // The syllables of a word share its number, even across bars: "hap-" and "py" both belong
        // to word 2. The sign "_" holds a syllable for one more note, so "hap" starts after two
        // beats of rest, at 0.5, and lasts 0.5 of the bar. The hyphens join "no- bo- dy's" into
        // one lyric of three beats, 0.75.
        var score = ScoreReader.Read(
            Facts + "C G7 | c5 c5 d5 - | no- bo- dy's\nF | -:2 c5 e5 | hap- _\nC | c5:2 d5 | py day", "try", Words);
        var document = StructureDocument.Write(score);
        // Four beats at 120 a minute take 2 seconds. The clock has six times for the four bars in
        // the text, so it goes on beyond them.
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

    [Fact]
    public void AMetreAppliesToTheFollowingBars()
    {
        // At 120 beats a minute a bar of 4/4 takes 2 seconds, and one of 3/4 or 6/8 takes 1.5.
        // That gives the times 0, 2, 4, 5.5, 7 and 8.5.
        var score = ScoreReader.Read(Facts + "C | c5 | la\nmetre: 3/4\nF . G7 |\nmetre: 6/8\nC |", "try", Words);
        Assert.Equal([0, 2, 4, 5.5, 7, 8.5], Enumerable.Range(0, 6).Select(score.Second));
        var bars = StructureDocument.Write(score)["bars"];
        // The first event of this bar carries the metre and is skipped. The dot holds F for a
        // second beat, so G7 begins after two of three beats, at 0.66667.
        Assert.Equal(["0", "0.66667"],
            bars?[2]?["events"]?.AsArray().Skip(1).Select(static chord => $"{chord?["position"]}"));
        // Bars without a metre of their own give an empty text, which becomes null here. The 4/4
        // of the beginning is not written into its bars.
        Assert.Equal([null, null, "3/4", "6/8", "6/8"],
            bars?.AsArray().Select(static bar => $"{bar?["events"]?.AsArray().FirstOrDefault()?["content"]?["meter"]}"
                is { Length: > 0 } metre ? metre : null));
        // The catalogue is keyed by the id 7 from Facts, and lists each metre once although 6/8
        // occurs in several bars.
        Assert.Equal("""["4/4","3/4","6/8"]""",
            CatalogueDocument.Write([score], [])["songs"]?[0]?["7"]?["timeSignatures"]?.ToJsonString());
    }

    [Fact]
    public void ATuneWithoutWordsSaysSoBeforeItHasASignForEachNote()
    {
        // The first bar has one sign for three notes, and shows the notice instead. In the second
        // bar the dot leaves the first note without text, so the sign stands at the second beat,
        // 0.25.
        var score = ScoreReader.Read(Facts + "C | c5 d5 - e5 | \u266a\nC | c5 c5 | . \u266a", "try", Words);
        Assert.Equal(
            ["0 Without words: sing the ones you know", "0.25 \u266a"],
            StructureDocument.Write(score)["bars"]?.AsArray().SelectMany(static bar => bar?["events"]?.AsArray() ?? [])
                .Where(static e => $"{e?["type"]}" == "lyric").Select(static e => $"{e?["start"]} {e?["text"]}"));
    }

    /// <summary>
    /// The first bar has notes but no third column. The message names no line, unlike those for
    /// mistakes within a line.
    /// </summary>
    [Fact]
    public void ASongNeedsATune() => Assert.StartsWith(
        "try: Nobody has the tune.",
        Assert.Throws<FormatException>(static () => ScoreReader.Read(Facts + "C | c5 e5\nC |", "try", Words)).Message);

    [Theory]
    [InlineData("H |", "line 12: No chord is called H.*before m, 7")]
    [InlineData(". C |", "line 12: Each bar begins with a chord of its own.")]
    [InlineData("C | c5:5 | long", "line 12: 5 beats in a bar of 4.")]
    [InlineData("C | c5:x | la", "line 12: 'x' is no number.")]
    [InlineData("C | x5 | la", "line 12: x5 is no note, such as c5")]
    [InlineData("C | c5 c5 | la", "line 12: 1 syllables for 2 notes.")]
    [InlineData("band: bass, ghost\nC |", "line 12: There is no musician 'ghost'.*fiddle")]
    [InlineData("strum: 9-9", "line 12: There is no strum '9-9'. There are 8-1, 8-2.")]
    [InlineData("voice: kazoo", "line 12: There is no voice 'kazoo'.*flute")]
    [InlineData("room: cellar", "line 12: There is no room 'cellar'.*parlour")]
    [InlineData("dynamics: loudly", "line 12: There is no loudness 'loudly'.*soft, medium, loud")]
    [InlineData("picking: G D", "line 12: .*G C E A")]
    [InlineData("metre: waltz", "line 12: 'waltz' is no metre, such as 4/4.")]
    [InlineData("tempo: 0", "line 12: .*beats a minute")]
    [InlineData("id: new", "line 12: 'new' is no whole number.")]
    [InlineData("tags: Easy", "line 12: One of the tags is a genre: Pop, Rock.")]
    [InlineData("what", "line 12: Neither a bar.*nor a fact.*tempo")]
    [InlineData("- |", "line 12: The first bar, which counts in, has no chords")]
    public void ExplainsAMistakeWithItsLine(string line, string message) => Assert.Matches(
        "^try, " + message,
        Assert.Throws<FormatException>(() => ScoreReader.Read(Facts + line, "try", Words)).Message);

    /// <summary>Rendering takes seconds, so a recording is only rendered again if it would sound different.</summary>
    [Theory]
    [InlineData("| la la", "| lo lo", true)]
    [InlineData("title: Try", "title: Try again", true)]
    [InlineData("| la la", "| la _", false)]
    [InlineData("C |", "G |", false)]
    [InlineData("tempo: 120", "tempo: 121", false)]
    public void OnlyAudibleChangesNeedANewRecording(string before, string after, bool isSame)
    {
        // Replacing "C |" changes all three bars, while the other replacements change one place
        // each. "la _" sounds different because the second note gets no syllable of its own.
        var text = Facts + "C |\nC | c5 c5 | la la\nC |";
        Assert.Equal(isSame, MadeFrom(text) == MadeFrom(text.Replace(before, after)));

        static string MadeFrom(string song)
        {
            // Each call has a new folder, so the equal cases also prove that MadeFrom does not
            // depend on where the content lies. The strums and genres are copied from the real
            // content because the song refers to 8-1 and Pop.
            var content = Directory.CreateTempSubdirectory("songs").FullName;
            Directory.CreateDirectory(Path.Combine(content, "songs"));
            Directory.CreateDirectory(Path.Combine(content, "music"));
            File.WriteAllText(Path.Combine(content, "songs", "try.song"), song);
            foreach (var list in new[] { "strumming.json", "genres.json" })
                File.Copy(Path.Combine(TestContent.Folder, "music", list), Path.Combine(content, "music", list));
            var madeFrom = new SongBook(content).Recordings.First()[0].MadeFrom;
            Directory.Delete(content, recursive: true);
            return madeFrom;
        }
    }
}
