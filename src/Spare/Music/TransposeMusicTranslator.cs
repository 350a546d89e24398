using Orvo.Music.Chord;

namespace Modules.Content.Music;

/// <summary>Transposes by fifths.</summary>
/// <param name="noteToTransposition">The transposed name of each note.</param>
public class TransposeMusicTranslator(int fifths, IReadOnlyDictionary<string, string> noteToTransposition)
    : IMusicTranslator
{
    private const int FifthSize = 7;
    private const int OctaveSize = 12;

    /// <summary>The transposition in semitones, within an octave.</summary>
    public int Transposition { get; } = fifths * FifthSize % OctaveSize;

    public int TranslatePitch(int pitch) => pitch + Transposition;

    public virtual string TranslateChord(string chord) =>
        TransposeNote(ChordDefinition.BaseNoteForChord(chord)) + ChordDefinition.TypeForChord(chord);

    protected string TransposeNote(string note) => noteToTransposition[note];
}

/// <summary>Transposes, and reduces chords to major and minor.</summary>
public sealed class BasicChordMusicTranslator(int fifths, IReadOnlyDictionary<string, string> noteToTransposition)
    : TransposeMusicTranslator(fifths, noteToTransposition)
{
    public override string TranslateChord(string chord) =>
        TransposeNote(ChordDefinition.BaseNoteForChord(chord)) + (ChordDefinition.IsMinor(chord) ? "m" : "");
}
