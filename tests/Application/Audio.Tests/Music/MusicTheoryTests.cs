/*
 * Checks the rules of time signatures, key signatures and strumming patterns on small inline
 * values, including the exceptions and messages for invalid input. A pattern pool has to be begun
 * with its definitions before it can be asked for a pattern.
 */
using Orvo.Music;
using Orvo.Music.Strum;

namespace Audio.Tests;

public sealed class MusicTheoryTests
{
    /// <summary>The beats of two bars, with a letter for each: strong, accented or weak.</summary>
    [Theory]
    [InlineData("4/4", "SwwwSwww")]
    [InlineData("5/4", "SwwawSwwaw")]
    [InlineData("in 6/8 time", "SwwawwSwwaww")]
    [InlineData("7/8", "SwwwawwSwwwaww")]
    [InlineData("8/8", "SwwawwawSwwawwaw")]
    public void AccentsTheGroupsOfLongBars(string signature, string beats)
    {
        TimeSignature time = new(signature);
        // The enum value picks the letter: 0 is weak, 1 accented and 2 strong. The string spans
        // two bars, so the pattern must also start again: 7/8 is accented on its fifth beat and
        // strong again on the eighth.
        var accents = Enumerable.Range(0, beats.Length).Select(beat => "waS"[(int)time.GetBeatPattern(beat)]);
        Assert.Equal(beats, string.Concat(accents));
    }

    [Theory]
    [InlineData("")]
    [InlineData("0/4")]
    [InlineData("3/04")]
    public void RejectsInvalidTimeSignatures(string signature)
    {
        // A zero count of beats and a zero before the 4 are refused, and the message quotes the
        // text.
        var exception = Assert.Throws<Contract.AssertionException>(() => new TimeSignature(signature));
        Assert.Equal($"Invalid time signature '{signature}'", exception.Message);
    }

    [Fact]
    public void NamesKeySignatures()
    {
        // Negative numbers count flats, so -2 in major is Bb. Seven flats in minor are named by
        // the sharp equivalent, G#m.
        Assert.Equal(["Bb", "Am", "G#m"],
            new KeySignature[] { new(-2, ModeType.Major), new(0, ModeType.Minor), new(-7, ModeType.Minor) }
                .Select(key => key.ToString()));
        Assert.Throws<KeyNotFoundException>(() => new KeySignature(8, ModeType.Major).ToString());
    }

    [Fact]
    public void FindsAStrummingPatternByItsId()
    {
        StrummingPatternPool pool = new();
        Assert.Throws<Contract.PreconditionException>(() => pool.StrummingForId("island"));
        pool.Begin("""
            [{"id":"island","beats":2,"name":"Island","strokes":[
              {"type":"down","dynamics":1},{"type":"none","dynamics":0},{"type":"up","dynamics":0.6}]}]
            """);
        Assert.Same(pool, pool.BeginPromise.Value);
        var pattern = pool.StrummingForId("island");
        Assert.Equal("Island : [Downstroke, None, Upstroke]", pattern.ToString());
        // The duration is the number of beats, 2, and not the number of strokes, which is 3.
        Assert.Equal((2, 0.6f), (pattern.Duration, pattern.Strokes[2].Dynamics));
    }

    /// <summary>
    /// Stroke types are case-sensitive: "down" is known and "Down" is not.
    /// </summary>
    [Theory]
    [InlineData("""[{"id":"a","strokes":[{"type":"Down","dynamics":1}]}]""", "Unknown stroke type: Down")]
    [InlineData("""[{"id":"a","strokes":[{"type":"down"}]}]""", "Missing stroke dynamics")]
    public void RejectsInvalidStrokes(string definitions, string message) => Assert.Equal(
        message, Assert.Throws<KeyNotFoundException>(() => new StrummingPatternPool().Begin(definitions)).Message);
}
