/*
 * Checks how karaoke lyrics are spaced by their times and how long the attack phase of a bar
 * lasts. Read turns the short notation into a song structure, using Elements for the contents of
 * each bar, and the spacing test takes its lyrics from there. The attack test needs no song and
 * passes plain numbers.
 */
using Modules.Content.Music;
using Tirro.PlayAlong;

namespace Spare.Tests;

/// <summary>Songs are written as their bars: "C@0.5" is a chord, "sea#3@0.25" a syllable of word 3, and "3/4" a time
/// signature.</summary>
public sealed class KaraokeScrollingPlaybackTests : StageTest
{
    private static SongStructureProvider Read(string bars, string metre = "4/4")
    {
        var structure = bars.Split('|').Select(static bar => new SongStructure.Bar([.. Elements(bar)]));
        // An empty bar precedes the written ones, which is why the spacing test looks at
        // Sections[1].
        return new(new([], [new([]), .. structure], 0, 1), new(metre));
    }

    private static IEnumerable<SongStructure.StructureElement> Elements(string bar)
    {
        foreach (var word in bar.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // The number of parts decides the kind: three make a lyric, two a chord, one a time
            // signature. Because # also separates, a chord can't be written with a sharp; it would
            // split into three parts with an empty id.
            yield return word.Split('@', '#') switch
            {
                [var text, var id, var start] => new()
                {
                    Type = SongStructure.ElementType.Lyric, Content = text, Id = int.Parse(id),
                    Start = float.Parse(start),
                },
                [var chord, var start] => new() { Content = chord, Start = float.Parse(start) },
                _ => new() { Type = SongStructure.ElementType.TimeSignature, Content = word },
            };
        }
    }

    [Theory]
    [InlineData("", "")]
    [InlineData("see#1@0.25 me#2@0.5", "·10· ·see·4· ·me·30·")]
    public void SpacesLyricsByTheirTimes(string bar, string line)
    {
        var lyrics = Read(bar).Sections[1].Lyrics;
        // Numbers between dots become that many spaces and other parts stay as they are. Thus
        // "·10· ·see" means 11 spaces before the word.
        var spaced = string.Concat(line.Split('·').Select(static part =>
            int.TryParse(part, out var count) ? new string(' ', count) : part));
        Assert.Equal(spaced, KaraokeScrollingPlaybackLyrics.ComposeLyricsString(lyrics));
    }

    /// <summary>
    /// At 120 beats a minute, a bar of four beats lasts 2 seconds. Position 7.2 is 0.4 seconds into
    /// bar 7, and 0.4 / 0.75 = 0.533. Position 7.4 is 0.8 seconds in and past the end, while 6.9
    /// lies before the bar.
    /// </summary>
    [Theory]
    [InlineData(7.2f, 0.533f)]
    [InlineData(7.4f, 0)]
    [InlineData(6.9f, 0)]
    public void TheAttackPhaseEndsAfterThreeQuartersOfASecond(float position, float phase) =>
        Assert.Equal(phase, KaraokeScrollingPlayback.GetAttackPhase(position, 7, 120, 4), 0.001f);
}
