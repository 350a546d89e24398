/*
 * Checks that SongAvatar2.Arrange gives each chord a share of the whole and lets the seed decide
 * the order.
 */
using Tirro.Songs;

namespace Pages.Tests;

public sealed class SongAvatarTests
{
    [Fact]
    public void SizesBandsByChordCountAndOrdersThemBySeed()
    {
        var chords = new Dictionary<string, int> { ["G"] = 9, ["C"] = 4, ["D"] = 1 };
        var (_, bands) = SongAvatar2.Arrange(chords, 1);
        // The shares run 3:2:1; taken directly, counts of 9, 4 and 1 would give G 9/14.
        Assert.Equal([("C", 1 / 3f), ("D", 1 / 6f), ("G", 1 / 2f)],
            bands.OrderBy(static band => band.Chord).Select(static band => (band.Chord, band.Size)));
        Assert.Equal(bands, SongAvatar2.Arrange(chords, 1).Bands);
        Assert.Contains(Enumerable.Range(2, 9), seed => !SongAvatar2.Arrange(chords, seed).Bands.SequenceEqual(bands));
    }
}
