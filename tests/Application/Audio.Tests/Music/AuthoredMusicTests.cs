/*
 * Parses the strumming patterns and chord documents from the packaged music folder, so that a
 * mistake in the authored data fails here. Each test builds its own pool or instrument from the
 * file's text and needs no running host.
 */
using Orvo.Music.Instrument;
using Orvo.Music.Strum;

namespace Audio.Tests;

/// <summary>Reads the packaged documents with the classes that the application uses for them.</summary>
public sealed class AuthoredMusicTests
{
    [Fact]
    public void AuthoredStrummingPatternsAreComplete()
    {
        StrummingPatternPool pool = new();
        pool.Begin(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "strumming.json")));
        // Songs without a pattern get the first one. The others have clicks of their own.
        Assert.Superset(new HashSet<string> { "strum-8-1", "strum-8-2", "strum-3-1" }, pool.Ids.ToHashSet());
        Assert.Contains(pool.Ids, id => pool.StrummingForId(id).Strokes.Count == 16);
        Assert.All(pool.Ids, id =>
        {
            var pattern = pool.StrummingForId(id);
            // A beat is split evenly into one to four strokes, so a pattern of 4 beats may have 4,
            // 8, 12 or 16 of them.
            Assert.Contains(pattern.Strokes.Count,
                Enumerable.Range(1, 4).Select(division => division * pattern.Duration));
            Assert.Equal(StrokeType.Downstroke, pattern.Strokes[0].Type);
            Assert.NotEqual("", pattern.Title);
        });
    }

    /// <summary>
    /// The frets are listed from string 0, the one whose open pitch is given, so G7 as 2, 1, 2, 0
    /// starts on the string at 69.
    /// </summary>
    [Theory]
    [InlineData("standard", 69, "C", 3, 0, 0, 0)]
    [InlineData("low-g", 69, "G7", 2, 1, 2, 0)]
    [InlineData("d", 71, "D", 3, 0, 0, 0)]
    [InlineData("baritone", 64, "G", 3, 0, 0, 0)]
    public void EveryChordHasADiagramInEveryTuning(string tuning, int firstString, string chord, params int[] frets)
    {
        StringInstrumentDefinition instrument = new();
        instrument.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", $"chords-{tuning}.xml")));
        Assert.Equal(firstString, instrument.PitchForFretOnString(0, 0));
        Assert.Equal(frets, Enumerable.Range(0, 4).Select(i => instrument.FretOnStringForChord(chord, i)));
        // Checks each chord on each of the four strings. A string without a fret yields -1, which
        // falls outside the range and fails.
        Assert.All(
            from name in instrument.Chords
            from i in Enumerable.Range(0, 4)
            select instrument.FretOnStringForChord(name, i),
            static fret => Assert.InRange(fret, 0, 7));
    }
}
