/*
 * Checks transposition by a number of fifths, for chord names and for written pitches, and the
 * dropping of repeated harmonies. The nested Translation supplies the chord translators. The pitch
 * test builds its translator directly and reads the result from the Pitch it passed in, which
 * Transpose changes in place.
 */
using Modules.Content.Music;
using MusicXml.Domain;

namespace Spare.Tests;

public sealed class TranslationTests
{
    /// <summary>
    /// The basic translator drops the seventh, so Am7 becomes Em. Two fifths above E# is F double
    /// sharp, which is expected in its simpler spelling G.
    /// </summary>
    [Theory]
    [InlineData("Am7", 1, "Em7", "Em")]
    [InlineData("Bb7", 1, "F7", "F")]
    [InlineData("C", 3, "A", "A")]
    [InlineData("E#m", 2, "Gm", "Gm")]
    [InlineData("F#", 0, "F#", "F#")]
    public void TransposesChords(string chord, int fifths, string whole, string basic)
    {
        Assert.Equal(whole, new Translation(isBasic: false).TranslatorForTranspose(fifths).TranslateChord(chord));
        Assert.Equal(basic, new Translation(isBasic: true).TranslatorForTranspose(fifths).TranslateChord(chord));
    }

    /// <summary>
    /// Bb3 up a fifth crosses C and becomes F4. Seven fifths turn F into F#, yet the octave stays
    /// 4.
    /// </summary>
    [Theory]
    [InlineData('C', 0, 4, 1, "G0 4")]
    [InlineData('E', 0, 4, 1, "B0 4")]
    [InlineData('B', -1, 3, 1, "F0 4")]
    [InlineData('F', 0, 4, 7, "F1 4")]
    public void TransposesNotes(char step, int alter, int octave, int fifths, string moved)
    {
        Pitch pitch = new() { Step = step, Alter = alter, Octave = octave };
        ScoreTranslation.Transpose(pitch, new TransposeMusicTranslator(fifths, new Dictionary<string, string>()));
        Assert.Equal(moved, $"{pitch.Step}{pitch.Alter} {pitch.Octave}");
    }

    [Fact]
    public void RemovesRepeatedHarmonies()
    {
        // A dot makes a note, whose Chord reads as null below. The second C goes although a note
        // lies between; the last C stays because G came before it.
        var elements = "C . C G . C".Split(' ').Select(static name => name == "."
            ? new MeasureElement { Type = MeasureElementType.Note, Element = new Note() }
            : new MeasureElement { Type = MeasureElementType.Harmony, Element = new Harmony { Root = name } });
        Assert.Equal(["C", null, "G", null, "C"],
            ScoreTranslation.Filter(elements).Select(static element => (element.Element as Harmony)?.Chord));
    }

    private sealed class Translation(bool isBasic) : BasicMusicTranslation
    {
        public override IMusicTranslator TranslatorForTranspose(int transpose) => isBasic
            ? new BasicChordMusicTranslator(transpose, Transposition(transpose))
            : new TransposeMusicTranslator(transpose, Transposition(transpose));
    }
}
