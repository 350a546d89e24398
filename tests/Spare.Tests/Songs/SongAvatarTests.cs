/*
 * Checks that the field drawn for a chord root does not depend on which other chords a song has.
 * Flags run from C at index 0 to A at index 5, so "C" and "Cmaj7" share one flag and "?" sets
 * none. The field of an absent root exists but is flat.
 */
namespace Spare.Tests;

public sealed class SongAvatarTests
{
    [Fact]
    public void TheFieldOfAChordIsIndependentOfOthers()
    {
        Assert.Equal(
            [true, false, false, false, false, true, false], SongAvatar.FindRootLetters(["C", "Cmaj7", "Am", "?"]));
        var alone = SongAvatar.CreateFields(SongAvatar.FindRootLetters(["Am"]), 7, 3, 1);
        var beside = SongAvatar.CreateFields(SongAvatar.FindRootLetters(["Am", "C"]), 7, 3, 1);
        Assert.Equal(81, alone[5].Length);
        Assert.Equal(beside[5], alone[5]);
        Assert.All(alone[0].Cast<float>(), static height => Assert.Equal(0, height));
        Assert.Contains(beside[0].Cast<float>(), static height => height != 0);
    }
}
