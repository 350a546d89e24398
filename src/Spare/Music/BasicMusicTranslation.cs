using Orvo.Music.Chord;

namespace Modules.Content.Music;

/// <summary>Transposes notes by the circle of fifths.</summary>
public abstract class BasicMusicTranslation : IMusicTranslation
{
    /// <summary>The notes, each with the one a fifth above it.</summary>
    private static readonly Dictionary<string, string> CircleOfFifthsTransform = new()
    {
        ["F"] = "C", ["C"] = "G", ["G"] = "D", ["D"] = "A", ["A"] = "E", ["E"] = "B", ["B"] = "F#",
        ["F#"] = "C#", ["C#"] = "G#", ["G#"] = "D#", ["D#"] = "A#", ["A#"] = "F",
        ["Fb"] = "B", ["Cb"] = "Gb", ["Gb"] = "Db", ["Db"] = "Ab", ["Ab"] = "Eb", ["Eb"] = "Bb", ["Bb"] = "F",
        // Enharmonic with F and C.
        ["E#"] = "C", ["B#"] = "G",
    };

    public abstract IMusicTranslator TranslatorForTranspose(int transpose);

    /// <summary>Transposes a note up by fifths. With less than one it stays the same.</summary>
    protected static string Transpose(string note, int fifths)
    {
        for (; fifths > 0; fifths--)
            note = CircleOfFifthsTransform[note];
        return note;
    }

    /// <summary>Returns the transposition of all notes that can be a chord's root.</summary>
    protected static Dictionary<string, string> Transposition(int transpose) =>
        ChordDefinition.BaseNotes.ToDictionary(static note => note, note => Transpose(note, transpose));
}
