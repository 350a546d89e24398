namespace Tirro.Tuner;

/// <summary>The names of notes in the tuner, which uses only sharps and no flats.</summary>
internal static class NoteNames
{
    /// <summary>The lowest MIDI note that has a name here.</summary>
    private const int LowestNote = 21;

    /// <summary>The highest MIDI note that has a name here.</summary>
    private const int HighestNote = 108;
    private static readonly string[] Letters = ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];
    private static readonly string[] Names =
        [
            .. Enumerable.Range(LowestNote, HighestNote - LowestNote + 1)
                .Select(static note => $"{Letters[note % 12]} {note / 12 - 1}"),
        ];

    /// <summary>Returns the name of a MIDI note with its octave, such as "C 4". Empty for notes that no instrument here
    /// can play.</summary>
    public static string Of(int note) => note is < LowestNote or > HighestNote ? "" : Names[note - LowestNote];

    /// <summary>Returns the name of a MIDI note without its octave, such as "C".</summary>
    public static string LetterOf(int note) => Letters[(note % 12 + 12) % 12];
}
