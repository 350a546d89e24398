namespace Orvo.Music.Chord;

/// <summary>Splits chord names into root and suffix.</summary>
public static class ChordDefinition
{
    private const string Minor = "m";
    private const string Major = "maj";

    public static IReadOnlyList<string> BaseNotes { get; } =
    [
        "A", "B", "C", "D", "E", "F", "G", "Ab", "Bb", "Cb", "Db", "Eb", "Fb", "Gb", "A#", "B#", "C#", "D#", "E#",
        "F#", "G#",
    ];

    public static string BaseNoteForChord(string chord) => chord[..BaseLength(chord)];

    public static string TypeForChord(string chord) => chord[BaseLength(chord)..];

    public static bool IsMinor(string chord) =>
        chord.Length > BaseLength(chord) && TypeForChord(chord) is var type
            && type.StartsWith(Minor, StringComparison.Ordinal) && !type.StartsWith(Major, StringComparison.Ordinal);

    /// <summary>Returns the length of the root. An accidental anywhere in the name counts as the root's.</summary>
    private static int BaseLength(string chord) => chord.AsSpan().ContainsAny('#', 'b') ? 2 : 1;
}
