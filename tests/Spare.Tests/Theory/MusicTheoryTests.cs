/*
 * Checks notes, chord symbols and pitch class sets as pure values, without a stage. Notes are
 * compared by number, where A4 is 69, and sets by the pitch classes 0 to 11 counted from C. Chords
 * are read into such a set together with their lowest note.
 */
using System.Globalization;
using Tamsil.Theory;

namespace Spare.Tests;

public sealed class MusicTheoryTests
{
    /// <summary>
    /// Without an octave the result stays within 0 to 11, so Cb wraps to 11. With one it doesn't
    /// wrap: Cb4 is one below C4, 60 - 1 = 59.
    /// </summary>
    [Theory]
    [InlineData("A4", 69)]
    [InlineData("C#5", 73)]
    [InlineData("bb", 10)]
    [InlineData("Cb", 11)]
    [InlineData("Cb4", 59)]
    [InlineData("C0", 0)]
    public void ParsesANote(string name, int number) => Assert.Equal(number, Note.FromString(name).Number);

    /// <summary>
    /// Flats are the default and S asks for sharps. E writes both names, even if they are equal, as
    /// for A.
    /// </summary>
    [Theory]
    [InlineData(61, "", "Db")]
    [InlineData(61, "LS", "c#")]
    [InlineData(61, "E", "Db/C#")]
    [InlineData(61, "SV", "C sharp")]
    [InlineData(61, "O", "Db4")]
    [InlineData(69, "OP", "A4 (440.00 Hz)")]
    [InlineData(69, "EOP", "A/A 4 (440.00 Hz)")]
    public void FormatsANote(int number, string format, string text) =>
        Assert.Equal(text, Note.FromNoteNumber(number).ToString(format, CultureInfo.InvariantCulture));

    [Fact]
    public void FindsTheNearestNoteOfAPitch()
    {
        // 1200 * log2(445 / 440) is about 19.6, which rounds to 20 cents above A4.
        var sharp = Note.FromFrequency(445, 440);
        Assert.Equal((69, 20), (sharp.Number, sharp.Cents));
        // A note is built from hundredths of a semitone. The halves tested here end on the even
        // number: 69.5 gives 70, 2.5 gives 2 and 3.5 gives 4.
        Assert.Equal((70, -50), (new Note(6950).Number, new Note(6950).Cents));
        Assert.Equal(440, Note.FromString("A4").GetFrequency(69, 440));
        Assert.Equal((2, 4), (Note.SemitoneDifference(new(250), new(0)), Note.SemitoneDifference(new(350), new(0))));
    }

    /// <summary>
    /// The numbers count from C and not from the root: B major is 11, 3 and 6. A slash before a
    /// note sets the lowest note, but in C6/9 it belongs to the chord.
    /// </summary>
    [Theory]
    [InlineData("C", "C", "0 4 7")]
    [InlineData("Cb", "B", "3 6 11")]
    [InlineData("Am7", "A", "0 4 7 9")]
    [InlineData("Cmaj7", "C", "0 4 7 11")]
    [InlineData("C6/9", "C", "0 2 4 7 9")]
    [InlineData("Dsus", "D", "2 7 9")]
    [InlineData("Csus2", "C", "0 2 7")]
    [InlineData("C7b9", "C", "0 1 4 7 10")]
    [InlineData("C7#5", "C", "0 4 8 10")]
    [InlineData("Cm7b5", "C", "0 3 6 10")]
    [InlineData("C13", "C", "0 2 4 5 7 9 10")]
    [InlineData("Cadd9", "C", "0 2 4 7")]
    [InlineData("C7/Bb", "Bb", "0 4 7 10")]
    public void ReadsTheNotesOfAChordSymbol(string symbol, string lowest, string notes)
    {
        var (root, set) = PitchClassSet.FromChordSymbol(symbol);
        Assert.Equal(lowest, root.ToString());
        Assert.Equal(notes, string.Join(' ', set.Index().Where(static n => n.Item).Select(static n => n.Index)));
    }

    [Fact]
    public void RotatesPitchClassSets()
    {
        Assert.Equal("C D E F G A B", PitchClassSet.MajorScale.ToString());
        Assert.Equal(PitchClassSet.FromNotes(0), PitchClassSet.FromNotes(11).Rotate(1));
        Assert.Equal(PitchClassSet.FromNotes(0, 2, 3, 5, 7, 9, 10), PitchClassSet.Dorian);
        Assert.Equal(PitchClassSet.All, PitchClassSet.None.Invert());
        // The start lies above the end, so the notes come downwards: E, then C.
        Assert.Equal([64, 60], PitchClassSet.MajorTriad.Construct(64, 60).Select(static note => note.Number));
        // Intervals drop the octave and count upwards from the first note: 17 semitones become 5,
        // and G3, 5 below C4, becomes 7.
        Assert.Equal(PitchClassSet.FromNotes(0, 5), Note.FromString("C4").IntervalWith(Note.FromString("F5")));
        Assert.Equal(PitchClassSet.FromNotes(0, 7), Note.FromString("C4").IntervalWith(Note.FromString("G3")));
    }
}
