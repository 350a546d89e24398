/*
 * Checks two avatar builders: SongAvatar2, which divides a whole into chord bands, and SongAvatar,
 * which makes one field of heights for each letter.
 */
using Tirro.Browser;

namespace Pages.Tests;

public sealed class SongAvatarTests
{
    [Fact]
    public void EachChordHasItsShareAndASeedItsOrder()
    {
        var chords = new Dictionary<string, int> { ["G"] = 9, ["C"] = 4, ["D"] = 1 };
        var (_, bands) = SongAvatar2.Arrange(chords, 1);
        Assert.Equal([("C", 1 / 3f), ("D", 1 / 6f), ("G", 1 / 2f)],
            bands.OrderBy(static band => band.Chord).Select(static band => (band.Chord, band.Size)));
        Assert.Equal(bands, SongAvatar2.Arrange(chords, 1).Bands);
        Assert.Contains(Enumerable.Range(2, 9), seed => !SongAvatar2.Arrange(chords, seed).Bands.SequenceEqual(bands));
    }

    [Fact]
    public void ALetterLooksTheSameBesideAnyOthers()
    {
        // The seven flags run from C to B, so C is at 0 and A at 5. "Cmaj7" falls under C, and "?"
        // sets no flag.
        Assert.Equal(
            [true, false, false, false, false, true, false], SongAvatar.HasChordTag(["C", "Cmaj7", "Am", "?"]));
        var alone = SongAvatar.Fields(SongAvatar.HasChordTag(["Am"]), 7, 3, 1);
        var beside = SongAvatar.Fields(SongAvatar.HasChordTag(["Am", "C"]), 7, 3, 1);
        Assert.Equal(81, alone[5].Length);
        // Adding C must leave the field of A unchanged; a letter that is absent has a flat field
        // of zeros.
        Assert.Equal(beside[5], alone[5]);
        Assert.All(alone[0].Cast<float>(), static height => Assert.Equal(0, height));
        Assert.Contains(beside[0].Cast<float>(), static height => height != 0);
    }
}
