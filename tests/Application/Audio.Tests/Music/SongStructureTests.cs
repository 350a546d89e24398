/*
 * Parses song structures from inline JSON and checks where the song starts and which events become
 * elements of a bar. Missing properties are allowed, and even an empty document has a start.
 */
using Modules.Content.Music;

namespace Audio.Tests;

public sealed class SongStructureTests
{
    /// <summary>
    /// The song starts one bar after the count-in. Without a countIn event, bar 0 is taken as the
    /// count-in.
    /// </summary>
    [Theory]
    [InlineData("""{"bars":[{"events":[{"type":"countIn"},{"type":"chord","name":"C"}]},{}]}""", 0)]
    [InlineData("""{"bars":[{},{},{"events":[{"type":"countIn"}]}]}""", 2)]
    [InlineData("""{"bars":[{}]}""", 0)]
    [InlineData("{}", 0)]
    public void TheSongStartsAfterTheCountInBar(string json, int countIn)
    {
        var structure = SongStructure.Parse(json);
        Assert.Equal((countIn, countIn + 1), (structure.CountInBarIndex, structure.SongStartBarIndex));
    }

    [Fact]
    public void KeepsTheOrderOfEventsAndSkipsUnknownOnes()
    {
        var structure = SongStructure.Parse(
            """
            {"clock":[0,2.5],"bars":[{"events":[{"type":"section"},
            {"type":"lyric","start":0.5,"duration":0.25,"wordId":3,"text":"sea"},
            {"type":"meta","content":{"type":"key"}},{"type":"meta","content":{"type":"timeSignature","meter":"3/4"}},
            {"type":"chord","position":0.75,"name":"G7"}]}]}
            """);
        Assert.Equal([0, 2.5f], structure.Clock);
        // The section and the key are skipped. A chord's position becomes its start, and missing
        // numbers become 0.
        Assert.Equal(
            ["Lyric 3 0.5 0.25 sea", "TimeSignature 0 0 0 3/4", "Chord 0 0.75 0 G7"],
            structure.Structure[0].Elements.Select(static e =>
                FormattableString.Invariant($"{e.Type} {e.Id} {e.Start} {e.Duration} {e.Content}")));
    }
}
