using Orvo.Music.Chord;

namespace Modules.Content.Music;

/// <summary>Knows the circle of fifths.</summary>
public abstract class BasicMusicTranslation : IMusicTranslation
{
    /// <summary>Each note, and the one a fifth above it.</summary>
    private static readonly Dictionary<string, string> CircleOfFifthsTransform = new()
    {
        ["F"] = "C", ["C"] = "G", ["G"] = "D", ["D"] = "A", ["A"] = "E", ["E"] = "B", ["B"] = "F#",
        ["F#"] = "C#", ["C#"] = "G#", ["G#"] = "D#", ["D#"] = "A#", ["A#"] = "F",
        ["Fb"] = "B", ["Cb"] = "Gb", ["Gb"] = "Db", ["Db"] = "Ab", ["Ab"] = "Eb", ["Eb"] = "Bb", ["Bb"] = "F",
        // They sound as F and C do.
        ["E#"] = "C", ["B#"] = "G",
    };

    public abstract IMusicTranslator TranslatorForTranspose(int transpose);

    /// <summary>Not down: below one fifth the note stays.</summary>
    protected static string Transpose(string note, int fifths)
    {
        for (; fifths > 0; fifths--)
            note = CircleOfFifthsTransform[note];
        return note;
    }

    /// <summary>What becomes of every note that a chord can stand on.</summary>
    protected static Dictionary<string, string> Transposition(int transpose) =>
        ChordDefinition.BaseNotes.ToDictionary(static note => note, note => Transpose(note, transpose));
}
